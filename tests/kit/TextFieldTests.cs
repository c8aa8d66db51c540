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
        _field.Changed += text => _events.Add($"changed: {text}");
        _field.Submitted += text => _events.Add($"submitted: {text}");
        _host.RunFrames(2);
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// The input consists of keys and other texts, separated by spaces. The texts are typed. Together with Ctrl, a key moves or deletes by
    /// whole words.
    /// </summary>
    [Theory]
    [InlineData("ac left b", "abc")]
    [InlineData("abc home end backspace", "ab")]
    [InlineData("abc home delete", "bc")]
    [InlineData("abc shift+left shift+left x", "ax")]
    [InlineData("abc selectall b", "b")]
    [InlineData("abc shift+left cut home paste", "cab")]
    [InlineData("abc shift+left copy right paste", "abcc")]
    [InlineData("abc shift+home left x", "xabc")]
    [InlineData("one,two ctrl+backspace", "one,")]
    [InlineData("one,two ctrl+left ctrl+left ctrl+delete", ",two")]
    [InlineData("one,two home ctrl+right x", "onex,two")]
    [InlineData("one,two ctrl+shift+left x", "one,x")]
    [InlineData("👩‍🌾👍🏽 backspace", "👩‍🌾")]
    [InlineData("👩‍🌾a left left b", "b👩‍🌾a")]
    [InlineData("<b>a</b>", "<b>a</b>")]
    public void KeysEditTheText(string input, string expectedText)
    {
        _host.Tap(_field.Object);
        foreach (var keyOrText in input.Split(' '))
        {
            PressOrType(keyOrText);
        }

        Assert.Equal(expectedText, _field.Text);
    }

    /// <summary>The next text that the player types replaces a selected text, but is appended to an invalid one.</summary>
    [Theory]
    [InlineData(false, "@home.org")]
    [InlineData(true, "alma@home.org")]
    public void FocusingAFieldSelectsItsTextUnlessItIsInvalid(bool isInvalid, string expectedText)
    {
        _field.Text = "alma";
        _field.IsInvalid = isInvalid;
        Focus.MoveTo(_field);
        _host.RunFrames(2);
        _host.Type("@home.org");
        Assert.Equal(expectedText, _field.Text);
    }

    [Fact]
    public void ChangesByThePlayerAreReportedAndEnterSubmits()
    {
        _field.Text = "set by the game";
        _host.Tap(_field.Object);
        _host.Type("a");
        _host.PressKeys(Key.Left, Key.Enter, Key.Enter);
        Assert.Equal(["changed: a", "submitted: a", "submitted: a"], _events);
    }

    /// <summary>
    /// The digit and the null character are removed, and the line break and the tab are replaced by spaces. The first emoji would exceed
    /// the maximum length, because it consists of several characters.
    /// </summary>
    [Fact]
    public void PastedTextIsFilteredAndShortened()
    {
        _field.MaxLength = 7;
        _field.CharacterFilter = static character => !Rune.IsDigit(character);
        _host.Tap(_field.Object);
        _host.ClipboardText = "a1\r\nb\t\0👩‍🌾👩‍🌾";
        _host.PressKeys(Key.Paste);
        Assert.Equal("a  b ", _field.Text);
    }

    /// <summary>
    /// An input method for Japanese first shows a composed text, which the player can still change. Its keys do not edit the field.
    /// </summary>
    [Fact]
    public void ComposedTextReplacesTheSelection()
    {
        _field.Text = "old";
        _host.Tap(_field.Object);
        _host.Compose("のう", caret: 2);
        Assert.Equal(["のう", "Your name"], GetVisibleTexts());

        _host.PressKeys(Key.Backspace, Key.Enter);
        _host.Type("農");
        _host.Compose("か");

        // A click beside the field accepts the composed text.
        _host.Tap(new Vector2(540, 100));
        Assert.Equal("農か", _field.Text);
        Assert.Null(Focus.TextReceiver);
    }

    [Fact]
    public void AnEmptyCompositionKeepsTheSelectedText()
    {
        _field.Text = "old";
        _host.Tap(_field.Object);
        _host.Compose("");
        Assert.Equal("old", _field.Text);
    }

    [Fact]
    public void ComposedTextCanBeEditedAfterTheWindowHasLostTheFocus()
    {
        _host.Tap(_field.Object);
        _host.Compose("のう");
        GameLoop.SetFocus(hasFocus: false);
        GameLoop.SetFocus(hasFocus: true);
        _host.PressKeys(Key.Backspace);
        Assert.Equal("の", _field.Text);
    }

    [Fact]
    public void TheMouseSelectsWordsAndRanges()
    {
        _field.Text = "one two";
        _host.Tap(_field.Object);
        _host.Run(0.5);
        _host.Tap(GetPositionBefore(0));
        _host.Type("x");
        Assert.Equal("xone two", _field.Text);

        // A double click selects a word.
        _host.Run(0.5);
        _host.Tap(GetPositionBefore(1));
        _host.Tap(GetPositionBefore(1));
        _host.PressKeys(Key.Backspace);
        Assert.Equal(" two", _field.Text);

        _host.Drag(GetPositionBefore(1), GetPositionBefore(4));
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
        const float Margin = 20;
        var receiver = (ITextReceiver)_field;
        var fieldArea = _field.Object.Get<UiTransform>()!.Area;
        _host.Tap(_field.Object);
        _host.Type(string.Concat(Enumerable.Repeat("windmill ", 10)));
        Assert.InRange(receiver.CaretArea.X, fieldArea.Center.X, fieldArea.Right - Margin);

        _host.PressKeys(Key.Home);
        Assert.InRange(receiver.CaretArea.X, fieldArea.X + Margin, fieldArea.Center.X);
    }

    /// <summary>Returns the screen position immediately before a character of the text.</summary>
    private Vector2 GetPositionBefore(int characterIndex)
    {
        var label = _field.Object.GetAllInChildren<Label>()[^1];
        var area = label.UiTransform.ToScreen(label.UiTransform.Area);
        return new Vector2(area.X + label.GetCaretPosition(characterIndex), area.Center.Y);
    }

    private IEnumerable<string> GetVisibleTexts() => _field.Object.GetAllInChildren<Label>().Select(static label => label.Text).Reverse();

    /// <summary>Presses a key such as "left" or "ctrl+shift+left", or types the text if it is not the name of a key.</summary>
    private void PressOrType(string keyOrText)
    {
        var keyNames = keyOrText.Split('+');
        if (Enum.TryParse<Key>(keyNames[^1], ignoreCase: true, out var key))
        {
            _host.PressKeys(new KeyPress(key, keyNames.Contains("shift"), keyNames.Contains("ctrl")));
        }
        else
        {
            _host.Type(keyOrText);
        }
    }
}
