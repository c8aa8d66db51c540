using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests how menus open on top of each other and close again.</summary>
public sealed class MenuStackTests : IDisposable
{
    private readonly EventRecorder _events = new();
    private readonly PlayedGame _game;
    private readonly HeadlessHost _host;
    private readonly MenuManager _menus;

    public MenuStackTests()
    {
        _game = new PlayedGame(prepare: _events.Install);
        (_host, _menus) = (_game.Host, _game.Menus);
    }

    public void Dispose() => _game.Dispose();

    private IEnumerable<MenuType> Shown => _menus.Object.GetAllInChildren<Menu>().Select(menu => menu.type);

    private IEnumerable<MenuType> Open
    {
        get
        {
            for (var menu = _menus.activeMenu; menu != null; menu = menu.presentingMenu)
            {
                yield return menu.type;
            }
        }
    }

    [Fact]
    public void EveryMenuOpensOverTheFarmAndCloses()
    {
        // The menus of packs close by themselves if no offer is active.
        foreach (var type in Enum.GetValues<MenuType>().Except([MenuType.Main, MenuType.InGame, MenuType.StarterPack, MenuType.BoosterPack]))
        {
            Assert.Equal(type, _menus.PresentMenu(type)?.type);
            _host.RunFrames(2);
            Assert.Equal(type, Shown.Last());
            _menus.Pop();
            Assert.Equal([MenuType.InGame], Shown);
        }

        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void TheWayThroughTheMenusIsReported()
    {
        var display = _game.Menu<InGameMenu>();
        Visit(display.SettingsButton, _game.Menu<SettingsMenu>());
        Visit(display.StorageButton, _game.Menu<StorageMenu>());
        Visit(display.ShopButton, _game.Menu<ShopMenu>(), "Decorations");
        Visit(display.ScreenshotButton, _game.Menu<ShareScreenshotMenu>());
        Assert.Equal(
            [
                "settings ingame_menu", "close settings_menu",
                "storage ingame_menu", "close storage_menu",
                "shop ingame_menu", "shop_buildings shop_menu", "shop_decorations shop_menu", "close shop_decorations_menu",
                "screenshot ingame_menu", "close screenshotshare_menu",
            ],
            _events.Pairs("ui", "type", "screen"));

        void Visit(Button way, WindowMenu menu, string? tab = null)
        {
            _game.Tap(way);
            _host.Run(0.7);
            if (tab != null)
            {
                _game.Tap(tab);
            }

            _game.Tap(menu.CloseButton);
        }
    }

    [Fact]
    public void AMenuClosedBeforeItAppearsNeverAppears()
    {
        _menus.PresentMenu(MenuType.Shop);
        _menus.Pop();
        _host.RunFrames(3);
        Assert.Equal([MenuType.InGame], Shown);
        Assert.False(_menus.isPresenting);
    }

    [Fact]
    public void OpeningAMenuThatLiesBelowOthersClosesThese()
    {
        OpenShopWithPopup();
        Assert.NotNull(_menus.PresentMenu(MenuType.InGame));
        _host.RunFrames(2);
        Assert.Equal([MenuType.InGame, MenuType.Main], Open);
        Assert.Equal([MenuType.InGame], Shown);
    }

    [Fact]
    public void GoingBackToTheFarmClosesAllElse()
    {
        OpenShopWithPopup();
        _menus.PopToRoot();
        Assert.Equal([MenuType.InGame, MenuType.Main], Open);
        _menus.PopToRoot();
        _menus.Pop();
        Assert.Equal([MenuType.InGame, MenuType.Main], Open);
    }

    [Fact]
    public void OnlyAnOverlayLeavesTheMenuBelowInSight()
    {
        _menus.PresentMenu(MenuType.Settings);
        _host.RunFrames(2);
        _menus.PresentMenu(MenuType.Credits);
        _host.RunFrames(2);
        Assert.Equal([MenuType.InGame, MenuType.Credits], Shown);
        _menus.Pop();
        Assert.Equal([MenuType.InGame, MenuType.Settings], Shown);
    }

    [Fact]
    public void OnlyTheTopmostWindowHasACross()
    {
        _menus.PresentMenu(MenuType.Shop);
        _host.RunFrames(2);
        Popup.ShowMessage("Sold", "It is gone.");
        _host.RunFrames(2);
        Assert.Equal((true, false), (HasCross<CustomPopupMenu>(), HasCross<ShopMenu>()));
        _menus.Pop();
        Assert.True(HasCross<ShopMenu>());

        // A popup that must not be closed gets no close button when a menu above it closes.
        Popup.ShowWaiting("A moment");
        _host.RunFrames(2);
        _menus.PresentMenu(MenuType.Settings);
        _host.RunFrames(2);
        _menus.Pop();
        Assert.False(HasCross<CustomPopupMenu>());

        bool HasCross<TMenu>()
            where TMenu : WindowMenu => _game.Menu<TMenu>().CloseButton is { IsActive: true } cross
                && EventSystem.IsTopmost(cross.Object, cross.Object.Get<Rectangle>()!.ToScreen(cross.Object.Get<Rectangle>()!.Area).Center);
    }

    [Fact]
    public void GoingBackStopsAtADisplayThatLiesOverAnotherMenu()
    {
        var main = new Sheet(MenuType.Main);
        var menus = new MenuManager { rootMenu = main };
        Ui.Canvas("other menus").With(menus).Children(
            Ui.Box("main").With(main),
            Ui.Box("shop").With(new Sheet(MenuType.Shop)),
            Ui.Box("display").With(new Sheet(MenuType.InGame))).AddToScene();
        _host.RunFrames(2);
        menus.PresentMenu(MenuType.Shop);
        menus.PresentMenu(MenuType.InGame);
        _host.RunFrames(2);
        menus.PopToRoot();
        Assert.Equal(MenuType.InGame, menus.activeMenu?.type);
        Assert.Null(menus.PresentMenu(MenuType.Shop));
        Assert.Equal(MenuType.InGame, menus.activeMenu?.type);
    }

    [Fact]
    public void TheBackKeyClosesMenuByMenuAndThenOpensTheSettings()
    {
        _menus.PresentMenu(MenuType.Shop);
        Assert.False(_menus.HandleBackButton());
        _host.RunFrames(2);
        PressBack();
        Assert.Equal([MenuType.InGame, MenuType.Main], Open);
        PressBack();
        Assert.Equal([MenuType.Settings, MenuType.InGame, MenuType.Main], Open);

        // A dialog above the menus has to be closed first.
        Ui.Canvas("question").Children(Ui.Box("paper", new BoxStyle("ui/panel")).Fill()).AddToScene();
        PressBack();
        Assert.Equal([MenuType.Settings, MenuType.InGame, MenuType.Main], Open);

        void PressBack()
        {
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Back));
            _host.RunFrames(3);
        }
    }

    /// <summary>A key press that was meant for something else must not close a message unread or confirm a sale.</summary>
    [Fact]
    public void EnterGivesTheOnlyAnswerOfAPopupThatIsThereAlready()
    {
        var answers = 0;
        Popup.ShowMessage(new Notice("Sold", "It is gone.") { OnClosed = () => answers++ });
        _host.PressKeys(Key.Enter);
        Assert.Equal(0, answers);
        _host.PressKeys(Key.Enter);
        Assert.Equal((1, MenuType.InGame), (answers, _menus.activeMenu!.type));

        Popup.Confirm("Sell it?", "It will be gone.", "sell", () => answers++);
        _host.Run(1);
        _host.PressKeys(Key.Enter);
        Assert.Equal((1, MenuType.CustomPopup), (answers, _menus.activeMenu!.type));
    }

    private void OpenShopWithPopup()
    {
        _menus.PresentMenu(MenuType.Shop);
        _host.RunFrames(2);
        _menus.PresentMenu(MenuType.CustomPopup);
        _host.RunFrames(2);
        Assert.Equal([MenuType.CustomPopup, MenuType.Shop, MenuType.InGame, MenuType.Main], Open);
    }

    private sealed class Sheet(MenuType type) : Menu(type, isOverlay: true)
    {
        public override void Present(Action onComplete) => onComplete();
    }
}
