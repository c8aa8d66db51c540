using System.Numerics;
using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Tests switches, drop-down lists and scrolling text.</summary>
public sealed class ControlTests : IDisposable
{
    private static readonly string[] Fruits = ["apple", "berry", "cherry", "date", "elder", "fig", "grape", "hazel", "iris"];
    private readonly HeadlessHost _host = new();
    private readonly SceneObject _page = Ui.Canvas("page").AddToScene();
    private readonly List<string> _events = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void ASwitchCanBeToggledByTappingItsCaptionOrWithTheKeyboard()
    {
        Ui.Box("sheet").Size(800, 200).Children(Ui.Switch("Music", out var musicSwitch)).AddToScene(_page);
        musicSwitch.Changed += isOn => _events.Add($"{isOn}");
        _host.RunFrames(2);
        var captionPosition = new Vector2(200, 960);
        _host.Tap(captionPosition);
        _host.PressKeys(Key.Tab, Key.Space);
        Assert.Equal(["True", "False"], _events);
    }

    /// <summary>Most of the interface is in a portrait area in the middle, but some buttons are beside it in a wide window.</summary>
    [Fact]
    public void TheFocusFrameIsCompleteOutsideThePortraitScreen()
    {
        Ui.Button("Far", Styles.Green).Width(200).Offset(-700, 0).AddToScene(_page);
        _host.PressKeys(Key.Tab);
        _host.Run(0.5);
        var image = _host.RenderImage(1920, 960);

        // In the image, the button extends from column 560 to column 660. Its frame is blue.
        Assert.Contains(Enumerable.Range(540, 25), IsFrameInColumn);
        Assert.Contains(Enumerable.Range(655, 25), IsFrameInColumn);

        bool IsFrameInColumn(int x) => image.GetPixel(x, image.Height / 2) is { B: > 0.7f, R: < 0.3f };
    }

    [Fact]
    public void TheFocusFrameDoesNotCoverTheFirstLettersOfALongText()
    {
        const int TextLeft = 200;
        var text = string.Join(' ', Enumerable.Repeat("Wheat", 500));
        Ui.Column().Left(TextLeft).Width(600).Children(Ui.ScrollableText(text, maxHeight: 600)).AddToScene(_page);
        _host.Run(0.5);
        var initialPixels = ReadFirstLetters();
        _host.PressKeys(Key.Tab);
        _host.Run(0.5);
        Assert.NotNull(Focus.Owner);
        Assert.Equal(initialPixels, ReadFirstLetters());

        Color[] ReadFirstLetters()
        {
            const int LetterWidth = 20;
            const int Height = 400;
            var image = _host.RenderImage();
            var bottom = (image.Height - Height) / 2;
            return [.. Enumerable.Range(0, LetterWidth * Height).Select(
                i => image.GetPixel(TextLeft + 1 + (i % LetterWidth), bottom + (i / LetterWidth)))];
        }
    }

    /// <summary>The list opens below its field, or above it if there is not enough space below.</summary>
    [Theory]
    [InlineData(1700)]
    [InlineData(300)]
    public void AnItemCanBeChosenWithTheMouseOrTheKeyboard(float distanceFromBottom)
    {
        Ui.DropDown("Fruit", Fruits, out var list).Width(600).Bottom(distanceFromBottom).AddToScene(_page);
        list.Changed += index => _events.Add(Fruits[index]);
        _host.RunFrames(2);
        _host.Tap(list.Object);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("cherry")!);
        _host.Run(0.5);
        Assert.Equal(["cherry"], _events);

        // Focus the field, open the list, move from "cherry" to "iris", and choose it.
        _host.PressKeys(Key.Tab, Key.Enter);
        _host.Run(0.5);
        _host.PressKeys([.. Enumerable.Repeat<KeyPress>(Key.Down, 6), Key.Enter]);
        _host.Run(0.5);
        Assert.Equal(["cherry", "iris"], _events);

        // Choosing the same item again closes the list, but changes nothing.
        _host.PressKeys(Key.Enter);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("iris")!);
        Assert.Equal(["cherry", "iris"], _events);
        Assert.Null(SceneObject.Find("iris"));
        Assert.Equal("iris", list.Object.GetInChildren<Label>()!.Text);
    }

    /// <summary>
    /// Two long choices could not be distinguished if both were cut off after the same words. The list may be wider than its field, but
    /// must not extend beyond the edge of the screen.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(780)]
    public void TheItemsOfANarrowDropDownAreNotCutOff(float distanceFromLeft)
    {
        string[] choices = ["A plum that is picked in spring", "A plum that is picked in autumn"];
        Ui.DropDown("Fruit", choices, out var list).Width(300).TopLeft(distanceFromLeft, 300).AddToScene(_page);
        _host.RunFrames(2);
        _host.Tap(list.Object);
        _host.Run(0.5);
        var choiceList = SceneObject.Find("choices")!.Get<UiTransform>()!;
        var labels = choiceList.Object.GetAllInChildren<Label>();
        Assert.Equal(choices, labels.Select(static label => label.Text));
        Assert.All(labels, static label =>
        {
            // Long texts shrink to the minimum font size before they are cut off.
            var minTextWidth = label.GetCaretPosition(label.Text.Length) * label.MinFontSize / label.FontSize;
            Assert.InRange(minTextWidth, 1, label.UiTransform.Size.X + 0.1f);
        });

        const float ScreenWidth = 1080;
        var listArea = choiceList.ToScreen(choiceList.Area);
        Assert.InRange(listArea.X, 0, ScreenWidth - listArea.Width + 0.1f);
    }

    /// <summary>Escape and a click outside the list close only the list, but not the dialog around it.</summary>
    [Fact]
    public void ADropDownCanBeClosedWithoutChoosing()
    {
        var dialog = new Dialog("Fruit") { OnCancel = () => _events.Add("cancelled") };
        dialog.Show(Ui.DropDown("Fruit", Fruits, out var list).FillWidth());
        list.Changed += index => _events.Add(Fruits[index]);
        _host.Run(0.5);
        _host.Tap(list.Object);
        _host.PressKeys(Key.Escape);
        Assert.Null(SceneObject.Find("cherry"));

        _host.Run(0.5);
        _host.Tap(list.Object);
        var positionOutsideList = new Vector2(20, 1900);
        _host.Tap(positionOutsideList);
        Assert.Null(SceneObject.Find("cherry"));
        Assert.True(dialog.IsOpen);
        Assert.Empty(_events);
    }

    [Fact]
    public void ALongTextScrollsAboveTheButtonsAndItsLinksCanBeOpened()
    {
        var rules = string.Concat(Enumerable.Repeat("The captain waits for his tomatoes. ", 90)) + "<br><link=\"terms\">All rules</link>";
        new Dialog("Terms").Show(Ui.ScrollableText(rules, 700, _events.Add), Ui.DialogButtons(Ui.Button("I agree", Styles.Green)));
        _host.Run(0.5);

        // The buttons are in the lower half of the screen, which is 1920 units high.
        Assert.InRange(GetScreenArea("I agree").Y, 0, 900);

        // Scroll to the link in the last line.
        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(0, -100)));
        _host.Run(1);
        var textArea = GetScreenArea("reading");
        var linkPosition = new Vector2(textArea.X + 60, textArea.Y + 20);
        _host.Tap(linkPosition);
        Assert.Equal(["terms"], _events);

        static Rect GetScreenArea(string name)
        {
            var transform = SceneObject.Find(name)!.Get<UiTransform>()!;
            return transform.ToScreen(transform.Area);
        }
    }
}
