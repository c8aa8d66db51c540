using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.DataBinding.NexoComponents;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Binding;

/// <summary>Tests UI elements that show values of a context.</summary>
public sealed class BindingTests : IDisposable
{
    private static readonly TextStyle Plain = TextStyle.Plain;
    private readonly HeadlessHost _host = new();
    private readonly Context _tree = new() { contextName = "ui" };

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AHiddenMenuCatchesUpWhenItIsShown()
    {
        var menu = Show(Ui.BoundText("gold", Plain)).Parent!;
        _tree.SetValue("gold", 5);
        Assert.Equal("5", Label(menu));
        menu.SetActive(false);
        _tree.SetValue("gold", 6);
        Assert.Equal("5", Label(menu));
        menu.SetActive(true);
        Assert.Equal("6", Label(menu));
    }

    [Fact]
    public void PartsAreShownByFlagsAndWordsEvenWhereTheyHideThemselves()
    {
        var menu = Show(
            Ui.Box("locked").ShownIf("isLocked"),
            Ui.Box("free").HiddenIf("isLocked"),
            Ui.Box("active").ShownIn("state", "activeX2", "activeX4"),
            Ui.Box("ready").ShownIn("state", "ready")).Parent!;
        _tree.SetValue("state", "activeX4");
        Assert.Equal(["free", "active"], Shown(menu));
        _tree.SetValue("isLocked", true);
        _tree.SetValue("state", "ready");
        Assert.Equal(["locked", "ready"], Shown(menu));
        _tree.SetValue("state", "");
        Assert.Equal(["locked", "ready"], Shown(menu));
    }

    [Fact]
    public void AStateSwitchesObjectsAndItsButton()
    {
        var (on, off) = (Ui.Box("on"), Ui.Box("off"));
        var button = Show(Ui.Button("buy", new BoxStyle("")).With(new ButtonStateBinding
        {
            path = "state",
            buttonStates =
            [
                new State { stateId = "open", enabledState = [on, off], disabledState = [off] },
                new State { stateId = "closed", isInteractable = false },
            ],
        }).Children(on, off)).Get<Button>()!;
        _tree.SetValue("state", "open");
        Assert.True(on.Object.ActiveSelf && !off.Object.ActiveSelf && button.IsInteractable);
        _tree.SetValue("state", "closed");
        _tree.SetValue("state", "unheard of");
        Assert.False(button.IsInteractable);
    }

    [Fact]
    public void AButtonDoesTheLatestThingOnly()
    {
        var done = new List<string>();
        var button = Show(Ui.Button("go", new BoxStyle("")).Size(200, 100).BindText("caption").BindClick("listener"));
        _tree.SetValue<Action>("listener", () => done.Add("first"));
        _tree.SetValue<Action>("listener", () => done.Add("second"));
        _tree.SetValue("caption", "Okay");
        _host.RunFrames();
        _host.Tap(button);
        Assert.Equal(["second"], done);
        Assert.Equal("Okay", Label(button));
    }

    [Fact]
    public void ALinkIsReplacedByThePictureToWhichItLeads()
    {
        var image = Show(Ui.BoundImage("picture").Size(50, 50)).Get<Image>()!;
        _tree.SetValue("picture", "@ui/coin");
        Assert.Equal(Resources.FindSprite("ui/coin"), image.Sprite);
        Assert.Equal(image.Sprite, _tree.GetValue("picture"));
    }

    [Fact]
    public void ABarFillsFromItsLastValueToTheNewOne()
    {
        var bar = Show(Ui.Image("").BindFill("progress", 0.5f)).Get<Image>()!;
        _host.Run(1);
        _tree.SetValue("progress", 1.5f);
        _host.Run(0.25);
        Assert.Equal(0.5, bar.FillAmount, 0.05);
        _host.Run(0.5);
        Assert.Equal(1, bar.FillAmount);
    }

    [Fact]
    public void AListShowsItsItemsWithTheirOwnValues()
    {
        var clicked = new List<string>();
        var list = Show(Ui.Column().List("list", Item, item => clicked.Add(item.ContextPath)));
        _tree.SetValue("item.0.name", "bread");
        _tree.SetValue("item.2.name", "milk");
        _tree.SetValue("list", "item.0,item.2");
        Assert.Equal(["bread", "milk"], Labels(list));

        _tree.SetValue("item.2.name", "eggs");
        _host.RunFrames();
        _host.Tap(list.Children[1]);
        Assert.Equal(["bread", "eggs"], Labels(list));
        Assert.Equal(["item.2"], clicked);

        _tree.SetValue("list", "null");
        _host.RunFrames();
        Assert.Empty(Labels(list));

        static UiBuilder Item() => Ui.Button("", new BoxStyle("")).Size(200, 80).BindText("name");
    }

    [Fact]
    public void AListTellsWhenItsNewItemsStandAndWhenTheyHaveTheirPlaces()
    {
        var calls = new List<string>();
        var list = Show(Ui.Column().List("list", () => Ui.BoundText("name", Plain)));
        list.Get<ListComponentBinding>()!.OnListItemsCreatedEvent += () => calls.Add("created");
        list.Get<ListComponentBinding>()!.OnListItemsInitializedEvent += () => calls.Add("initialized");
        _tree.SetValue("list", "item.0,item.1");
        _tree.SetValue("list", "item.0,item.1");
        var first = list.Children[0];
        Assert.Equal(["created"], calls);
        _host.RunFrames();
        Assert.Equal(["created", "initialized"], calls);

        _tree.SetValue("list", "item.0");
        Assert.NotEqual(first, Assert.Single(list.Children));
        _host.RunFrames();
        calls.Clear();
        _tree.SetValue("list", "");
        Assert.Empty(list.Children);
        Assert.Equal(["initialized", "created"], calls);
    }

    [Fact]
    public void PathsBelowAPartBeginWithItsOwn()
    {
        var part = Show(Ui.Column().RelativeTo("tooltip").ShownIf("active").Children(
            Ui.Row().RelativeTo("requirement.0").Children(Ui.BoundText("text", Plain)),
            Ui.BoundText("title", Plain)));
        _tree.SetValue("tooltip.active", true);
        _tree.SetValue("tooltip.title", "Rosa");
        _tree.SetValue("tooltip.requirement.0.text", 4);
        Assert.True(part.ActiveSelf);
        Assert.Equal(["4", "Rosa"], Labels(part));
    }

    [Fact]
    public void LessonsFindPartsThatWereNeverShown()
    {
        var button = Ui.Box("storage").ForLessons("storageButton");
        Show(Ui.Box("menu").Hidden().Children(button));
        Assert.Equal(button.Object, _tree.GetValue("tutorialref.storageButton"));
    }

    [Fact]
    public void PlacesFollowTheirValues()
    {
        var box = Show(Ui.Box("popup").Size(10, 10).BindSize("size").BindPosition("position").BindScale("scale"));
        _tree.SetValue("size", new Vector2(600, 758));
        _tree.SetValue("position", new Vector2(0, 125));
        _tree.SetValue("scale", new Vector3(1.4f, 1.4f, 1));
        var place = box.Get<Rectangle>()!;
        Assert.Equal((new Vector2(600, 758), new Vector2(0, 125), 1.4f), (place.Size, place.AnchoredPosition, box.LocalScale.X));
    }

    [Fact]
    public void APopupWithoutAHeightIsAsHighAsItsContentOnceThatIsThere()
    {
        var content = Ui.Column().List("list", () => Ui.Box("line").Size(300, 200));
        var popup = Show(Ui.Box("popup").Size(600, 10).Children(content));
        var group = popup.Add<GraphicGroup>();
        popup.Add(new CustomBuildingMenuSizeBinding { path = "height", popupGroup = group, content = content.Object.Get<Rectangle>() });
        _tree.SetValue("height", 1150);
        Assert.Equal(0, group.Alpha);
        _host.RunFrames(2);
        Assert.Equal((1, 1150), (group.Alpha, popup.Get<Rectangle>()!.Size.Y));

        _tree.SetValue("height", 0);
        _tree.SetValue("list", "item.0,item.1");
        _host.RunFrames(2);
        Assert.Equal(550, popup.Get<Rectangle>()!.Size.Y);
        _tree.SetValue("list", "item.0,item.1,item.2,item.3,item.4");
        _tree.SetValue("height", -1);
        _host.RunFrames(2);
        Assert.Equal(1000, popup.Get<Rectangle>()!.Size.Y);
    }

    private static string Label(SceneObject part) => part.GetInChildren<Label>(true)!.Text;

    private static IEnumerable<string> Labels(SceneObject part) => part.GetAllInChildren<Label>().Select(label => label.Text);

    private static IEnumerable<string> Shown(SceneObject menu) => menu.Children.Where(part => part.ActiveSelf).Select(part => part.Name);

    /// <summary>Adds elements to a menu and returns the first one.</summary>
    private SceneObject Show(params ReadOnlySpan<SceneObject?> parts)
    {
        Ui.Canvas("interface").With(_tree).Children(Ui.Box("menu").Fill().Children(parts)).AddToScene();
        return parts[0]!;
    }
}
