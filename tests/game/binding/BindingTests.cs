/*
 * Checks that UI elements follow the values of a data context. Each test builds elements, attaches
 * them with AddToMenu to a canvas that carries the shared context, sets values by path and reads
 * the resulting texts, sprites, sizes or active flags. Some effects are visible as soon as
 * SetValue returns, while others, such as taps, animations and the initialization of filled lists,
 * are checked only after the host has run frames.
 */
using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.DataBinding.NexoComponents;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Binding;

/// <summary>Tests UI elements that are bound to values of a data context.</summary>
public sealed class BindingTests : IDisposable
{
    private static readonly TextStyle Plain = TextStyle.Plain;
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so neither the scene host nor the
    /// context values are carried over from one test to the next.
    /// </summary>
    private readonly HeadlessHost _host = new();
    private readonly Context _context = new() { contextName = "ui" };

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AHiddenMenuCatchesUpWhenItIsShown()
    {
        // The parent of the label is the menu box, so the test hides the menu and not the label
        // itself.
        var menu = AddToMenu(Ui.BoundText("gold", Plain)).Parent!;
        _context.SetValue("gold", 5);
        Assert.Equal("5", GetText(menu));

        menu.SetActive(false);
        _context.SetValue("gold", 6);
        // GetText also reads inactive labels, which is how the outdated text can be seen while the
        // menu is hidden.
        Assert.Equal("5", GetText(menu));

        menu.SetActive(true);
        Assert.Equal("6", GetText(menu));
    }

    [Fact]
    public void ElementsAreShownDependingOnFlagsAndStates()
    {
        var menu = AddToMenu(
            Ui.Box("locked").ShownIf("isLocked"),
            Ui.Box("free").HiddenIf("isLocked"),
            Ui.Box("active").ShownForValues("state", "activeX2", "activeX4"),
            Ui.Box("ready").ShownForValues("state", "ready")).Parent!;
        // The flag isLocked has not been set yet and counts as false, so "free" is visible and
        // "locked" is not.
        _context.SetValue("state", "activeX4");
        Assert.Equal(["free", "active"], GetVisibleNames(menu));

        _context.SetValue("isLocked", true);
        _context.SetValue("state", "ready");
        Assert.Equal(["locked", "ready"], GetVisibleNames(menu));

        // An empty state changes nothing.
        _context.SetValue("state", "");
        Assert.Equal(["locked", "ready"], GetVisibleNames(menu));
    }

    [Fact]
    public void AStateEnablesObjectsAndTheButton()
    {
        var shown = Ui.Box("shown");
        var hidden = Ui.Box("hidden");
        var button = AddToMenu(Ui.Button("buy", new BoxStyle("")).With(new ButtonStateBinding
        {
            path = "state",
            buttonStates =
            [
                // An object in both lists is hidden.
                new State { stateId = "open", enabledState = [shown, hidden], disabledState = [hidden] },
                new State { stateId = "closed", isInteractable = false },
            ],
        }).Children(shown, hidden)).Get<Button>()!;
        _context.SetValue("state", "open");
        Assert.True(shown.Object.ActiveSelf);
        Assert.False(hidden.Object.ActiveSelf);
        // The state "open" does not mention isInteractable, so this also shows that a state leaves
        // the button usable unless it says otherwise.
        Assert.True(button.IsInteractable);

        _context.SetValue("state", "closed");

        // Unknown states are ignored.
        _context.SetValue("state", "unknown");
        // The button was switched off by "closed". If an unknown state reset it to the default, it
        // would be usable again here.
        Assert.False(button.IsInteractable);
    }

    [Fact]
    public void AButtonShowsItsCaptionAndCallsOnlyTheLatestListener()
    {
        var calls = new List<string>();
        var button = AddToMenu(Ui.Button("go", new BoxStyle("")).Size(200, 100).BindText("caption").BindClick("listener"));
        _context.SetValue("caption", "Okay");
        _context.SetValue<Action>("listener", () => calls.Add("first"));
        // The second action replaces the first one under the same path, so a single tap must log
        // only "second".
        _context.SetValue<Action>("listener", () => calls.Add("second"));
        _host.RunFrames();
        _host.Tap(button);
        Assert.Equal("Okay", GetText(button));
        Assert.Equal(["second"], calls);
    }

    [Fact]
    public void ASpritePathIsReplacedByTheSprite()
    {
        var image = AddToMenu(Ui.BoundImage("picture").Size(50, 50)).Get<Image>()!;
        _context.SetValue("picture", "@ui/coin");
        Assert.Equal(Resources.FindSprite("ui/coin"), image.Sprite);
        Assert.Equal(image.Sprite, _context.GetValue("picture"));
    }

    [Fact]
    public void AProgressBarMovesFromItsLastValueToTheNewOne()
    {
        const float Duration = 0.5f;
        var bar = AddToMenu(Ui.Image("").BindFillAmount("progress", Duration)).Get<Image>()!;
        // Twice the duration of the animation passes first, so that the bar is at rest before its
        // value changes.
        _host.Run(1);

        // A value above 1 counts as 1.
        _context.SetValue("progress", 1.5f);
        _host.Run(Duration / 2);
        // Halfway from 0 to the limit of 1 is 0.5. Without the limit, the bar would be heading for
        // 1.5 and be near 0.75. The tolerance allows for the length of a frame.
        Assert.Equal(0.5, bar.FillAmount, 0.05);

        _host.Run(Duration);
        Assert.Equal(1, bar.FillAmount);
    }

    [Fact]
    public void AListShowsItsItemsWithTheirOwnValues()
    {
        var clickedPaths = new List<string>();
        // The path "name" in the template is relative to the item, so the entry for item.2 shows
        // item.2.name. The click callback receives the item, whose ContextPath tells which one was
        // tapped.
        var list = AddToMenu(Ui.Column().List("list", CreateItem, item => clickedPaths.Add(item.ContextPath)));
        _context.SetValue("item.0.name", "bread");
        _context.SetValue("item.2.name", "milk");

        // Only these two of the items are in the list.
        _context.SetValue("list", "item.0,item.2");
        Assert.Equal(["bread", "milk"], GetTexts(list));

        _context.SetValue("item.2.name", "eggs");
        _host.RunFrames();
        // Index 1 is the position in the list and not the number in the path, so this taps item.2.
        _host.Tap(list.Children[1]);
        Assert.Equal(["bread", "eggs"], GetTexts(list));
        Assert.Equal(["item.2"], clickedPaths);

        // The text "null" empties the list, just as an empty text does.
        _context.SetValue("list", "null");
        _host.RunFrames();
        Assert.Empty(GetTexts(list));

        static UiBuilder CreateItem() => Ui.Button("", new BoxStyle("")).Size(200, 80).BindText("name");
    }

    [Fact]
    public void AListRaisesEventsWhenItemsAreCreatedAndInitialized()
    {
        var events = new List<string>();
        var list = AddListWithLoggedEvents(events);
        _context.SetValue("list", "item.0,item.1");
        // The items exist as soon as SetValue returns, but they count as initialized only after
        // frames have run.
        Assert.Equal(["created"], events);

        // Setting the same items again has no effect.
        _context.SetValue("list", "item.0,item.1");
        Assert.Equal(["created"], events);

        _host.RunFrames();
        Assert.Equal(["created", "initialized"], events);

        var firstItem = list.Children[0];
        _context.SetValue("list", "item.0");
        // A changed list is built anew. Even item.0, which stays in the list, gets another object,
        // so references to the children must not be kept across a change.
        Assert.NotEqual(firstItem, Assert.Single(list.Children));
    }

    [Fact]
    public void AnEmptiedListIsInitializedAtOnce()
    {
        var events = new List<string>();
        var list = AddListWithLoggedEvents(events);
        _context.SetValue("list", "item.0");
        _host.RunFrames();
        // Forgets the two events of filling the list, so that only those of emptying it are
        // compared.
        events.Clear();

        _context.SetValue("list", "");
        Assert.Empty(list.Children);
        // Without items there is nothing to wait for, so both events are raised within SetValue.
        // Their order is the reverse of that for a filled list, where "created" comes first.
        Assert.Equal(["initialized", "created"], events);
    }

    private SceneObject AddListWithLoggedEvents(List<string> events)
    {
        var list = AddToMenu(Ui.Column().List("list", static () => Ui.BoundText("name", Plain)));
        // The handlers are attached before a test sets the list for the first time, so the log
        // starts with the first filling.
        var binding = list.Get<ListComponentBinding>()!;
        binding.OnListItemsCreatedEvent += () => events.Add("created");
        binding.OnListItemsInitializedEvent += () => events.Add("initialized");
        return list;
    }

    [Fact]
    public void PathsOfChildrenAreRelativeToTheirParent()
    {
        // The prefixes add up along the hierarchy: "active" becomes tooltip.active, and "text" in
        // the inner row becomes tooltip.requirement.0.text.
        var parent = AddToMenu(Ui.Column().RelativeTo("tooltip").ShownIf("active").Children(
            Ui.Row().RelativeTo("requirement.0").Children(Ui.BoundText("text", Plain)),
            Ui.BoundText("title", Plain)));
        _context.SetValue("tooltip.active", true);
        _context.SetValue("tooltip.title", "Rosa");
        _context.SetValue("tooltip.requirement.0.text", 4);
        Assert.True(parent.ActiveSelf);
        Assert.Equal(["4", "Rosa"], GetTexts(parent));
    }

    [Fact]
    public void LessonsFindElementsThatWereNeverShown()
    {
        var button = Ui.Box("storage").AsTutorialTarget("storageButton");
        // The menu is hidden before it enters the scene, so the button must be registered under
        // "tutorialref." without ever having been active.
        AddToMenu(Ui.Box("menu").Hidden().Children(button));
        Assert.Equal(button.Object, _context.GetValue("tutorialref.storageButton"));
    }

    [Fact]
    public void SizePositionAndScaleFollowTheirValues()
    {
        var box = AddToMenu(Ui.Box("popup").Size(10, 10).BindSize("size").BindPosition("position").BindScale("scale"));
        _context.SetValue("size", new Vector2(600, 758));
        _context.SetValue("position", new Vector2(0, 125));
        _context.SetValue("scale", new Vector3(1.4f, 1.4f, 1));
        var transform = box.Get<UiTransform>()!;
        Assert.Equal(new Vector2(600, 758), transform.Size);
        Assert.Equal(new Vector2(0, 125), transform.AnchoredPosition);
        Assert.Equal(1.4f, box.LocalScale.X);
    }

    [Fact]
    public void APopupWithoutAHeightAdaptsToItsContent()
    {
        // The expected heights follow from these numbers: two lines need 2 * 200 + 150 = 550, and
        // five would need 5 * 200 + 150 = 1150, which is limited to 1000.
        const int LineHeight = 200;
        const int FrameHeight = 150;
        const int MaxHeight = 1000;
        var content = Ui.Column().List("list", static () => Ui.Box("line").Size(300, LineHeight));
        var popup = AddToMenu(Ui.Box("popup").Size(600, 10).Children(content));
        var group = popup.Add<GraphicGroup>();
        popup.Add(new CustomBuildingMenuSizeBinding { path = "height", popupGroup = group, content = content.Object.Get<UiTransform>() });

        // The popup is hidden until its height is known.
        _context.SetValue("height", 1150);
        Assert.Equal(0, group.Alpha);
        _host.RunFrames(2);
        Assert.Equal(1, group.Alpha);
        // A height that is set explicitly is used as it is, even above MaxHeight. The limit
        // applies only when the popup adapts to its content.
        Assert.Equal(1150, GetHeight());

        // With a height of 0 or less, the popup adapts to its content.
        _context.SetValue("height", 0);
        _context.SetValue("list", "item.0,item.1");
        // The height was set before the list here and is set after it below. Both orders must
        // work, as the content is measured with the new lines by the end of these frames.
        _host.RunFrames(2);
        Assert.Equal((2 * LineHeight) + FrameHeight, GetHeight());

        // Five lines need more than the maximum height.
        _context.SetValue("list", "item.0,item.1,item.2,item.3,item.4");
        _context.SetValue("height", -1);
        _host.RunFrames(2);
        Assert.Equal(MaxHeight, GetHeight());

        float GetHeight() => popup.Get<UiTransform>()!.Size.Y;
    }

    /// <summary>
    /// Returns the text of the first label below the element, even if it is inactive. An element
    /// without a label makes the test fail with an exception.
    /// </summary>
    private static string GetText(SceneObject element) => element.GetInChildren<Label>(includeInactive: true)!.Text;

    private static IEnumerable<string> GetTexts(SceneObject element) => element.GetAllInChildren<Label>().Select(label => label.Text);

    /// <summary>
    /// Looks only at the flag of each direct child, so the result does not depend on whether the
    /// menu itself is visible.
    /// </summary>
    private static IEnumerable<string> GetVisibleNames(SceneObject menu) =>
        menu.Children.Where(static element => element.ActiveSelf).Select(static element => element.Name);

    /// <summary>Adds elements to a menu and returns the first one.</summary>
    private SceneObject AddToMenu(params ReadOnlySpan<SceneObject?> elements)
    {
        // The context is attached to the canvas, above all the elements, and the tree is complete
        // before it enters the scene.
        Ui.Canvas("interface").With(_context).Children(Ui.Box("menu").Fill().Children(elements)).AddToScene();
        // At least one element must be passed, and the first must not be null, because callers use
        // it without a check.
        return elements[0]!;
    }
}
