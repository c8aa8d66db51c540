using System.Numerics;
using System.Text;
using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Tests editing, selecting and pasting text in a text field.</summary>
public sealed class TextFieldTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly TextField _field;
    private readonly List<string> _events = [];

    public TextFieldTests()
    {
        Ui.Canvas("page").Children(Ui.Field("Your name", out _field).Width(600)).AddToScene();
        _field.Changed += text => _events.Add(text);
        _field.Submitted += text => _events.Add($"{text}!");
        _host.RunFrames(2);
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Keys are separated by spaces. The prefix "s" stands for Shift, the prefix "w" for moving by words. Everything that is not a key is
    /// typed.
    /// </summary>
    [Theory]
    [InlineData("ac left b", "abc")]
    [InlineData("abc home end backspace", "ab")]
    [InlineData("abc home delete", "bc")]
    [InlineData("abc sleft sleft x", "ax")]
    [InlineData("abc all b", "b")]
    [InlineData("abc sleft cut home paste", "cab")]
    [InlineData("abc sleft copy right paste", "abcc")]
    [InlineData("abc shome left x", "xabc")]
    [InlineData("one,two wbackspace", "one,")]
    [InlineData("one,two wleft wleft wdelete", ",two")]
    [InlineData("one,two home wright x", "onex,two")]
    [InlineData("one,two wsleft x", "one,x")]
    [InlineData("👩‍🌾👍🏽 backspace", "👩‍🌾")]
    [InlineData("👩‍🌾a left left b", "b👩‍🌾a")]
    [InlineData("<b>a</b>", "<b>a</b>")]
    public void KeysEditTheText(string keys, string expected)
    {
        _host.Tap(_field.Object);
        foreach (var key in keys.Split(' '))
        {
            PressOrType(key);
        }

        Assert.Equal(expected, _field.Text);
    }

    [Theory]
    [InlineData(false, "@home.org")]
    [InlineData(true, "alma@home.org")]
    public void FocusingAFieldSelectsItsTextUnlessItIsInvalid(bool isWrong, string expected)
    {
        _field.Text = "alma";
        _field.IsInvalid = isWrong;
        Focus.MoveTo(_field);
        _host.RunFrames(2);
        _host.Type("@home.org");
        Assert.Equal(expected, _field.Text);
    }

    [Fact]
    public void ChangesAreReportedAndEnterSubmits()
    {
        _field.Text = "by the game";
        _host.Tap(_field.Object);
        _host.Type("a");
        _host.PressKeys(Key.Left, Key.Enter, Key.Enter);
        Assert.Equal(["a", "a!", "a!"], _events);
    }

    [Fact]
    public void PastedTextIsFilteredAndShortened()
    {
        _field.MaxLength = 7;
        _field.IsAllowed = static character => !Rune.IsDigit(character);
        _host.Tap(_field.Object);
        _host.ClipboardText = "a1\r\nb\t\0👩‍🌾👩‍🌾";
        _host.PressKeys(Key.Paste);
        Assert.Equal("a  b ", _field.Text);
    }

    [Fact]
    public void ComposedTextReplacesTheSelection()
    {
        _field.Text = "old";
        _host.Tap(_field.Object);
        _host.Compose("のう", 2);
        Assert.Equal(["のう", "Your name"], GetVisibleTexts());
        _host.PressKeys(Key.Backspace, Key.Enter);
        _host.Type("農");
        _host.Compose("か");
        _host.Tap(new Vector2(540, 100));
        Assert.Equal("農か", _field.Text);
        Assert.Null(Focus.TextReceiver);
    }

    [Fact]
    public void TheMouseSelectsWordsAndRanges()
    {
        _field.Text = "one two";
        _host.Tap(_field.Object);
        _host.Run(0.5);
        _host.Tap(PointAt(0));
        _host.Type("x");
        Assert.Equal("xone two", _field.Text);

        _host.Run(0.5);
        _host.Tap(PointAt(1));
        _host.Tap(PointAt(1));
        _host.PressKeys(Key.Backspace);
        Assert.Equal(" two", _field.Text);

        _host.Drag(PointAt(1), PointAt(4));
        _host.PressKeys(Key.Cut);
        Assert.Equal(" ", _field.Text);
        Assert.Equal("two", _host.ClipboardText);
    }

    [Fact]
    public void APasswordIsNeitherShownNorCopiedToTheClipboard()
    {
        _field.IsPassword = true;
        _host.ClipboardText = "copied before";
        _host.Tap(_field.Object);
        _host.Type("my secret");
        _host.PressKeys(Key.SelectAll, Key.Copy, Key.Cut);
        Assert.Equal("my secret", _field.Text);
        Assert.Equal("copied before", _host.ClipboardText);
        Assert.Contains("•••••••••", GetVisibleTexts());
        Assert.DoesNotContain("my secret", GetVisibleTexts());
    }

    [Fact]
    public void TheCaretStaysVisibleInALongText()
    {
        _host.Tap(_field.Object);
        _host.Type(string.Concat(Enumerable.Repeat("windmill ", 10)));
        var receiver = (ITextReceiver)_field;
        var area = _field.Object.Get<Rectangle>()!.Area;
        Assert.InRange(receiver.CaretArea.X, area.Center.X, area.Right - 20);
        _host.PressKeys(Key.Home);
        Assert.InRange(receiver.CaretArea.X, area.X + 20, area.Center.X);
    }

    /// <summary>Returns the point on the screen in front of a character of the text.</summary>
    private Vector2 PointAt(int character)
    {
        var label = _field.Object.GetAllInChildren<Label>()[^1];
        var area = label.Rectangle.ToScreen(label.Rectangle.Area);
        return new Vector2(area.X + label.GetCaretPosition(character), area.Center.Y);
    }

    private IEnumerable<string> GetVisibleTexts() => _field.Object.GetAllInChildren<Label>().Select(static label => label.Text).Reverse();

    /// <summary>Presses a key such as "left" or "sleft", or types the text if it is not the name of a key.</summary>
    private void PressOrType(string key)
    {
        var isByWord = key.StartsWith('w');
        var keyWithoutWord = key.TrimStart('w');
        var hasShift = keyWithoutWord.StartsWith('s');
        var name = keyWithoutWord.TrimStart('s');
        if (name == "all")
        {
            name = "SelectAll";
        }

        if (Enum.TryParse<Key>(name, ignoreCase: true, out var parsedKey))
        {
            _host.PressKeys(new KeyPress(parsedKey, hasShift, isByWord));
        }
        else
        {
            _host.Type(key);
        }
    }
}
