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
    private const string Name = "developer panel";

    /// <summary>Above all other canvases, so that developers can use the console while a dialog or overlay is open.</summary>
    private const int Order = 50_000;

    /// <summary>Smaller than the player's menus, so that more fits on a page.</summary>
    private const float Scale = 0.75f;
    private const float Wide = 1060 / Scale;
    private const float Narrow = 720 / Scale;
    private const float Highest = 1660 / Scale;
    private const float ListWidth = 290;
    private const float Gap = 24;

    private static DeveloperPage[] _pages = [];
    private static int _shown;

    private readonly List<Image> _lines = [];
    private SceneObject _room = null!;
    private Label _message = null!;
    private IFocusable? _focus;

    static DeveloperPanel() => ProcessState.OnReset(static () => (_pages, _shown) = ([], 0));

    private static DeveloperPage Page => _pages[_shown];

    /// <summary>Creates the pages and opens the console when a developer presses its key. Called once, when the game starts.</summary>
    public static void Listen()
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
            new ServicesPage("Services", ServiceTable.Publisher),
            new ServicesPage("Studio services", ServiceTable.Studio),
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
                OpenOrClose();
            }
        };
    }

    /// <summary>Logs a message for the developer and shows it at the bottom of the console if that is open.</summary>
    internal static void Say(string message)
    {
        EngineConsole.Log(message);
        if (SceneObject.Find(Name)?.Get<DeveloperPanel>() is { } panel)
        {
            panel._message.Text = message;
        }
    }

    internal static void Close() => SceneObject.Find(Name)?.Destroy();

    internal static void Open() => Build().AddToScene();

    protected override void OnCreated() => Show(_shown);

    /// <summary>
    /// Logs which control has the keyboard focus. Automated tests that cannot see the console use this to find their way.
    /// </summary>
    protected override void OnUpdate()
    {
        if (Focus.Owner != _focus)
        {
            _focus = Focus.Owner;
            if (_focus is Component { Object: { } part })
            {
                EngineConsole.Log($"The keyboard is at '{part.Name}'.");
            }
        }
    }

    protected override void OnDisabled() => Page.Changed -= Renew;

    private static void OpenOrClose()
    {
        if (SceneObject.Find(Name) != null)
        {
            Close();
        }
        else
        {
            Open();
        }
    }

    private static UiBuilder Build()
    {
        var panel = new DeveloperPanel();
        return Ui.Canvas(Name).With<Canvas>(static canvas => canvas.SortingOrder = Order).With(panel).Children(
            Ui.Box("sheet", Styles.Card with { Padding = new Insets(20, 30, 20, 24) }).TopLeft(10, 130).Scaled(Scale).Column(gap: 10).Children(
                Ui.Row(Gap).AlignChildren(Anchor.TopLeft).Children(
                    Ui.Column(gap: 6).Width(ListWidth).Children([.. _pages.Select(panel.Line)]),
                    Ui.Column().StoreIn(out panel._room)),
                Ui.Text("", Styles.Small).FillWidth().Height(44).ShrinkToFit().StoreIn(out panel._message)));
    }

    private SceneObject? Line(DeveloperPage page, int number)
    {
        var line = Ui.Box(page.Name, Styles.Blocker).FillWidth().Height(80).OnClick(() => Show(number)).StoreIn(out Image image).Children(
            Ui.Text(page.Name, Styles.Body).Fill(sides: 20).With<Label>(static label => label.Alignment = TextAlignment.Left).ShrinkToFit());
        _lines.Add(image);
        return line;
    }

    private void Show(int number)
    {
        Page.Changed -= Renew;
        _shown = number;
        Page.Changed += Renew;
        _message.Text = "";
        for (var i = 0; i < _lines.Count; i++)
        {
            var look = i == _shown ? Styles.ChosenLine : Styles.Blocker;
            (_lines[i].Sprite, _lines[i].Color) = (Ui.GetSprite(look.Sprite), look.Color);
        }

        Renew(fromTop: true);
    }

    private void Renew(bool fromTop)
    {
        var place = _room.GetInChildren<ScrollView>()?.Content!.AnchoredPosition;
        foreach (var old in _room.Children.ToArray())
        {
            old.Destroy();
        }

        var width = (Page.IsNarrow ? Narrow : Wide) - ListWidth - Gap - 40;
        Ui.Scroll(Page.Name).Width(width).Padding(new Insets(0, 12, 0, 0)).FitHeight(Highest).Column(gap: 14).With<ListEdgeFade>().StoreIn(out ScrollView page).Children([.. Page.Build()]).AddToScene(_room);
        if (!fromTop && place is { } kept)
        {
            page.Content!.AnchoredPosition = kept;
        }
    }
}
