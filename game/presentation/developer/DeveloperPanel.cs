using Nexo;
using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>
/// The developer console: an overlay with pages that inspect and control the running game and its backend. F12 opens and closes it.
/// When reopened, it shows the last page with the values that were entered there.
/// </summary>
public sealed class DeveloperPanel : Component
{
    private const string ObjectName = "developer panel";

    /// <summary>
    /// The sorting order of the console. It is above all other canvases, so that developers can use the console while a dialog is open.
    /// </summary>
    private const int CanvasOrder = 50_000;

    /// <summary>The scale of the console. It is smaller than that of the player's menus, so that more fits on a page.</summary>
    private const float Scale = 0.75f;
    private const float WideWidth = 1060 / Scale;
    private const float NarrowWidth = 720 / Scale;
    private const float MaxPageHeight = 1660 / Scale;
    private const float SidePadding = 20;
    private const float MenuWidth = 290;

    /// <summary>The height of the message at the bottom, which is enough for two lines.</summary>
    private const float MessageHeight = 72;
    private const float Gap = 24;

    private static DeveloperPage[] _pages = [];
    private static int _pageIndex;

    private readonly List<Image> _menuItemBackgrounds = [];
    private SceneObject _pageContainer = null!;
    private Label _message = null!;
    private IFocusable? _focusOwner;

    static DeveloperPanel() => StaticState.OnReset(static () =>
    {
        _pages = [];
        _pageIndex = 0;
    });

    private static bool IsOpen => SceneObject.Find(ObjectName) != null;

    private static DeveloperPage CurrentPage => _pages[_pageIndex];

    /// <summary>Creates the pages, and opens the console when a developer presses its key. Called once, at startup.</summary>
    public static void Initialize()
    {
        // In the simulated shop, developers can also make a payment fail or wait for approval.
        if (PlatformServices.Shop is SimulatedShop shop)
        {
            shop.ShowsFailureButtons = true;
        }

        _pages =
        [
            new FarmPage(),
            new NetworkPage(),
            new FaultsPage(),
            new TrafficPage(),
            new SessionPage(),
            new AccountPage(),
            new EventsPage(),
            new TrackingPage(),
            new ServicesPage("Services", CallableServices.PublisherServices),
            new ServicesPage("Studio services", CallableServices.StudioServices),
            new PhonePage(),
            new DevicePage(),
            new ShopPage(),
            new CardsPage(),
            new WebStorePage(),
            new GiftsPage(),
            new OffersPage(),
            new StandingPage(),
            new AdsPage(),
            new ConsentsPage(),
            new PoliciesPage(),
            new FriendsPage(),
            new ReminderPage(),
            new CrashPage(),
            new LanguagesPage(),
            new StylePage(),
        ];
        HostInput.KeyPressed += static key =>
        {
            if (key == Key.DeveloperConsole)
            {
                Toggle();
            }
        };
    }

    /// <summary>Logs a message for the developer, and shows it at the bottom of the console if the console is open.</summary>
    internal static void ShowMessage(string message)
    {
        EngineConsole.Log(message);
        var panel = SceneObject.Find(ObjectName)?.Get<DeveloperPanel>();
        if (panel != null)
        {
            panel._message.Text = message;
        }
    }

    internal static void Close() => SceneObject.Find(ObjectName)?.Destroy();

    /// <summary>Opens the console. Has no effect if it is already open.</summary>
    internal static void Open()
    {
        if (!IsOpen)
        {
            CreatePanel().AddToScene();
        }
    }

    protected override void OnCreated() => ShowPage(_pageIndex);

    /// <summary>Logs which control has keyboard focus, so that automated tests can navigate without seeing the console.</summary>
    protected override void OnUpdate()
    {
        if (Focus.Owner == _focusOwner)
        {
            return;
        }

        _focusOwner = Focus.Owner;
        if (_focusOwner is Component { Object: { } control })
        {
            EngineConsole.Log($"The keyboard is at '{control.Name}'.");
        }
    }

    protected override void OnDisabled() => CurrentPage.RebuildRequested -= RebuildPage;

    private static void Toggle()
    {
        if (IsOpen)
        {
            Close();
        }
        else
        {
            Open();
        }
    }

    private static UiBuilder CreatePanel()
    {
        var panel = new DeveloperPanel();
        var sheetStyle = Styles.Card with { Padding = new Insets(SidePadding, 30, SidePadding, 24) };
        return Ui.Canvas(ObjectName).With<Canvas>(static canvas => canvas.SortingOrder = CanvasOrder).With(panel).Children(
            Ui.Box("sheet", sheetStyle).TopLeft(10, 130).Scaled(Scale).Column(gap: 10).Children(
                Ui.Row(Gap).AlignChildren(Anchor.TopLeft).Children(
                    Ui.Column(gap: 6).Width(MenuWidth).Children([.. _pages.Select(panel.CreateMenuItem)]),
                    Ui.Column().StoreIn(out panel._pageContainer)),
                Ui.Text("", Styles.Small).FillWidth().Height(MessageHeight)
                    .With<Label>(static label => label.Wraps = true)
                    .ShrinkToFit()
                    .StoreIn(out panel._message)));
    }

    private SceneObject? CreateMenuItem(DeveloperPage page, int index)
    {
        var caption = Ui.Text(page.Name, Styles.Body)
            .Fill(sides: 20)
            .With<Label>(static label => label.Alignment = TextAlignment.Left)
            .ShrinkToFit();
        var menuItem = Ui.Box(page.Name, Styles.Blocker)
            .FillWidth()
            .Height(80)
            .OnClick(() => ShowPage(index))
            .StoreIn(out Image background)
            .Children(caption);
        _menuItemBackgrounds.Add(background);
        return menuItem;
    }

    private void ShowPage(int index)
    {
        // Changing the index also changes CurrentPage.
        CurrentPage.RebuildRequested -= RebuildPage;
        _pageIndex = index;
        CurrentPage.RebuildRequested += RebuildPage;

        _message.Text = "";
        for (var i = 0; i < _menuItemBackgrounds.Count; i++)
        {
            var style = i == index ? Styles.HighlightedRow : Styles.Blocker;
            _menuItemBackgrounds[i].Sprite = Ui.GetSprite(style.Sprite);
            _menuItemBackgrounds[i].Color = style.Color;
        }

        RebuildPage(scrollToTop: true);
    }

    private void RebuildPage(bool scrollToTop)
    {
        var oldScrollPosition = _pageContainer.GetInChildren<ScrollView>()?.Content!.AnchoredPosition;
        foreach (var oldPage in _pageContainer.Children.ToArray())
        {
            oldPage.Destroy();
        }

        var consoleWidth = CurrentPage.IsNarrow ? NarrowWidth : WideWidth;
        Ui.Scroll(CurrentPage.Name)
            .Width(consoleWidth - MenuWidth - Gap - (2 * SidePadding))
            .Padding(new Insets(0, 12, 0, 0))
            .FitHeight(MaxPageHeight)
            .Column(gap: 14)
            .With<ListEdgeFade>()
            .StoreIn(out ScrollView scrollView)
            .Children([.. CurrentPage.Build()])
            .AddToScene(_pageContainer);
        if (!scrollToTop && oldScrollPosition != null)
        {
            scrollView.Content!.AnchoredPosition = oldScrollPosition.Value;
        }
    }
}
