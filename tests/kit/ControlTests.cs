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
    public void ASwitchCanBeToggledByTappingItsCaption()
    {
        Ui.Box("sheet").Size(800, 200).Children(Ui.Switch("Music", out var music)).AddToScene(_page);
        music.Changed += isOn => _events.Add($"{isOn}");
        _host.RunFrames(2);
        _host.Tap(new Vector2(200, 960));
        _host.PressKeys(Key.Tab, Key.Space);
        Assert.Equal(["True", "False"], _events);
    }

    [Fact]
    public void TheFocusFrameIsCompleteOutsideThePortraitScreen()
    {
        Ui.Button("Far", Styles.Green).Width(200).Offset(-700, 0).AddToScene(_page);
        _host.PressKeys(Key.Tab);
        _host.Run(0.5);
        var image = _host.RenderImage(1920, 960);
        Assert.Contains(Enumerable.Range(540, 25), x => IsFrame(image.GetPixel(x, 480)));
        Assert.Contains(Enumerable.Range(655, 25), x => IsFrame(image.GetPixel(x, 480)));

        static bool IsFrame(Color color) => color.B > 0.7f && color.R < 0.3f;
    }

    [Theory]
    [InlineData(1700)]
    [InlineData(300)]
    public void AnItemCanBeChosenWithTheMouseOrTheKeyboard(float height)
    {
        Ui.DropDown("Fruit", Fruits, out var list).Width(600).Bottom(height).AddToScene(_page);
        list.Changed += index => _events.Add(Fruits[index]);
        _host.RunFrames(2);
        _host.Tap(list.Object);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("cherry")!);
        _host.Run(0.5);
        _host.PressKeys(Key.Tab, Key.Enter);
        _host.Run(0.5);
        _host.PressKeys(Key.Down, Key.Down, Key.Down, Key.Down, Key.Down, Key.Down, Key.Enter);
        _host.Run(0.5);
        _host.PressKeys(Key.Enter);
        _host.Run(0.5);
        _host.Tap(SceneObject.Find("iris")!);
        Assert.Equal(["cherry", "iris"], _events);
        Assert.Null(SceneObject.Find("iris"));
        Assert.Equal("iris", list.Object.GetInChildren<Label>()!.Text);
    }

    /// <summary>Two long choices could not be distinguished if both were cut off after the same words.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(780)]
    public void TheItemsOfANarrowDropDownAreNotCutOff(float fromLeft)
    {
        string[] choices = ["A plum that is picked in spring", "A plum that is picked in autumn"];
        Ui.DropDown("Fruit", choices, out var list).Width(300).TopLeft(fromLeft, 300).AddToScene(_page);
        _host.RunFrames(2);
        _host.Tap(list.Object);
        _host.Run(0.5);
        var sheet = SceneObject.Find("choices")!.Get<Rectangle>()!;
        Assert.All(sheet.Object.GetAllInChildren<Label>(), static label =>
        {
            var textWidth = label.GetCaretPosition(label.Text.Length) * label.MinFontSize / label.FontSize;
            Assert.InRange(textWidth, 1, label.Rectangle.Size.X + 0.1f);
        });
        var area = sheet.ToScreen(sheet.Area);
        Assert.InRange(area.X, 0, 1080 - area.Width + 0.1f);
    }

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
        _host.Tap(new Vector2(20, 1900));
        Assert.Null(SceneObject.Find("cherry"));
        Assert.True(dialog.IsOpen);
        Assert.Empty(_events);
    }

    [Fact]
    public void ALongTextScrollsAboveTheButtonsAndItsLinksCanBeOpened()
    {
        var rules = string.Concat(Enumerable.Repeat("The captain waits for his tomatoes. ", 90)) + "<br><link=\"terms\">All rules</link>";
        new Dialog("Terms").Show(Ui.ScrollingText(rules, 700, _events.Add), Ui.DialogButtons(Ui.Button("I agree", Styles.Green)));
        _host.Run(0.5);
        var agree = SceneObject.Find("I agree")!.Get<Rectangle>()!;
        Assert.InRange(agree.ToScreen(agree.Area).Y, 0, 900);

        HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(0, -100)));
        _host.Run(1);
        var text = SceneObject.Find("reading")!.Get<Rectangle>()!;
        var area = text.ToScreen(text.Area);
        _host.Tap(new Vector2(area.X + 60, area.Y + 20));
        Assert.Equal(["terms"], _events);
    }
}
