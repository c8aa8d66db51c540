using Nexo;
using Outside;
using Outside.Shop;

namespace Vrelworks.Orchado;

/// <summary>
/// The developer console: an overlay with pages that inspect and control the running game and its backend. F12 opens and closes it.
/// It reopens on the last page, with the values that were entered there.
/// </summary>
public sealed class DeveloperPanel : Component
{
    private const string ObjectName = "developer panel";

    /// <summary>Above all other canvases, so that developers can use the console while a dialog or overlay is open.</summary>
    private const int CanvasOrder = 50_000;

    /// <summary>Smaller than the player's menus, so that more fits on a page.</summary>
    private const float Scale = 0.75f;
    private const float WidePageWidth = 1060 / Scale;
    private const float NarrowPageWidth = 720 / Scale;
    private const float MaxPageHeight = 1660 / Scale;
    private const float MenuWidth = 290;
    private const float Gap = 24;

    private static DeveloperPage[] _pages = [];
    private static int _pageIndex;

    private readonly List<Image> _menuItems = [];
    private SceneObject _pageContainer = null!;
    private Label _message = null!;
    private IFocusable? _focusOwner;

    static DeveloperPanel() => ProcessState.OnReset(static () => (_pages, _pageIndex) = ([], 0));

    private static DeveloperPage CurrentPage => _pages[_pageIndex];

    /// <summary>Creates the pages and opens the console when a developer presses its key. Called once, when the game starts.</summary>
    public static void Initialize()
    {
        if (PlatformServices.Shop is SimulatedShop shop)
        {
            shop.OffersFailures = true;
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
            new ServicesPage("Services", ServiceTable.PublisherServices),
            new ServicesPage("Studio services", ServiceTable.StudioServices),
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
            if (key == Key.Developer)
            {
                Toggle();
            }
        };
    }

    /// <summary>Logs a message for the developer and shows it at the bottom of the console if that is open.</summary>
    internal static void ShowMessage(string message)
    {
        EngineConsole.Log(message);
        if (SceneObject.Find(ObjectName)?.Get<DeveloperPanel>() is { } panel)
        {
            panel._message.Text = message;
        }
    }

    internal static void Close() => SceneObject.Find(ObjectName)?.Destroy();

    internal static void Open() => CreatePanel().AddToScene();

    protected override void OnCreated() => ShowPage(_pageIndex);

    /// <summary>
    /// Logs which control has the keyboard focus. Automated tests that cannot see the console use this to find their way.
    /// </summary>
    protected override void OnUpdate()
    {
        if (Focus.Owner != _focusOwner)
        {
            _focusOwner = Focus.Owner;
            if (_focusOwner is Component { Object: { } part })
            {
                EngineConsole.Log($"The keyboard is at '{part.Name}'.");
            }
        }
    }

    protected override void OnDisabled() => CurrentPage.RebuildRequested -= RebuildPage;

    private static void Toggle()
    {
        if (SceneObject.Find(ObjectName) != null)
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
        return Ui.Canvas(ObjectName).With<Canvas>(static canvas => canvas.SortingOrder = CanvasOrder).With(panel).Children(
            Ui.Box("sheet", Styles.Card with { Padding = new Insets(20, 30, 20, 24) }).TopLeft(10, 130).Scaled(Scale).Column(gap: 10).Children(
                Ui.Row(Gap).AlignChildren(Anchor.TopLeft).Children(
                    Ui.Column(gap: 6).Width(MenuWidth).Children([.. _pages.Select(panel.CreateMenuItem)]),
                    Ui.Column().StoreIn(out panel._pageContainer)),
                Ui.Text("", Styles.Small).FillWidth().Height(44).ShrinkToFit().StoreIn(out panel._message)));
    }

    private SceneObject? CreateMenuItem(DeveloperPage page, int number)
    {
        var line = Ui.Box(page.Name, Styles.Blocker).FillWidth().Height(80).OnClick(() => ShowPage(number)).StoreIn(out Image image).Children(
            Ui.Text(page.Name, Styles.Body).Fill(sides: 20).With<Label>(static label => label.Alignment = TextAlignment.Left).ShrinkToFit());
        _menuItems.Add(image);
        return line;
    }

    private void ShowPage(int number)
    {
        CurrentPage.RebuildRequested -= RebuildPage;
        _pageIndex = number;
        CurrentPage.RebuildRequested += RebuildPage;
        _message.Text = "";
        for (var i = 0; i < _menuItems.Count; i++)
        {
            var look = i == _pageIndex ? Styles.ChosenLine : Styles.Blocker;
            (_menuItems[i].Sprite, _menuItems[i].Color) = (Ui.GetSprite(look.Sprite), look.Color);
        }

        RebuildPage(scrollToTop: true);
    }

    private void RebuildPage(bool scrollToTop)
    {
        var place = _pageContainer.GetInChildren<ScrollView>()?.Content!.AnchoredPosition;
        foreach (var old in _pageContainer.Children.ToArray())
        {
            old.Destroy();
        }

        var width = (CurrentPage.IsNarrow ? NarrowPageWidth : WidePageWidth) - MenuWidth - Gap - 40;
        Ui.Scroll(CurrentPage.Name).Width(width).Padding(new Insets(0, 12, 0, 0)).FitHeight(MaxPageHeight).Column(gap: 14).With<ListEdgeFade>().StoreIn(out ScrollView page).Children([.. CurrentPage.Build()]).AddToScene(_pageContainer);
        if (!scrollToTop && place is { } kept)
        {
            page.Content!.AnchoredPosition = kept;
        }
    }
}
