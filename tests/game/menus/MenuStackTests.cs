/*
 * Presents and closes menus through the menu manager, buttons and keys of a headless game, and
 * checks the outcome from two sides. OpenMenus follows the chain of open menus down from the
 * active one, while VisibleMenus asks the scene which menus are shown. The two can differ, because
 * a menu may hide the one below it and a presented menu appears some frames later. Tests therefore
 * run a few frames between presenting a menu and looking at it, whereas they check the result of
 * closing one at once.
 */
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests how menus open on top of each other and close again.</summary>
public sealed class MenuStackTests : IDisposable
{
    /// <summary>
    /// Must exist before the game, whose constructor call receives its Install method. Field
    /// initializers run before the body of the constructor, which ensures this.
    /// </summary>
    private readonly EventRecorder _events = new();
    private readonly HeadlessGame _game;
    private readonly HeadlessHost _host;
    private readonly MenuManager _menus;

    public MenuStackTests()
    {
        _game = new HeadlessGame(configure: _events.Install);
        _host = _game.Host;
        _menus = _game.Menus;
    }

    public void Dispose() => _game.Dispose();

    /// <summary>The visible menus, from the lowest to the topmost. At the farm, this is only the HUD.</summary>
    private IEnumerable<MenuType> VisibleMenus => _menus.Object.GetAllInChildren<Menu>().Select(menu => menu.type);

    /// <summary>The open menus, from the topmost to the lowest. The HUD and the root menu below it are always open.</summary>
    private IEnumerable<MenuType> OpenMenus
    {
        get
        {
            // Each menu refers to the one it was presented from, and the lowest one to null. With
            // the shop open at the farm, this yields Shop, InGame and Main.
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
        MenuType[] skippedMenus = [MenuType.Main, MenuType.InGame, MenuType.StarterPack, MenuType.BoosterPack];
        // Takes the types from the enum, so a new type is tested as soon as it is added.
        foreach (var type in Enum.GetValues<MenuType>().Except(skippedMenus))
        {
            // The menu is returned at once, before it is visible. If it were refused, the result
            // would be null and the comparison would fail.
            Assert.Equal(type, _menus.PresentMenu(type)?.type);
            _host.RunFrames(2);
            // Looks at the last entry only, because an overlay leaves other menus visible below
            // it.
            Assert.Equal(type, VisibleMenus.Last());

            _menus.Pop();
            Assert.Equal([MenuType.InGame], VisibleMenus);
        }

        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void OpeningAndClosingMenusIsReported()
    {
        var hud = _game.GetMenu<InGameMenu>();
        OpenAndClose(hud.SettingsButton, _game.GetMenu<SettingsMenu>());
        OpenAndClose(hud.StorageButton, _game.GetMenu<StorageMenu>());
        OpenAndClose(hud.ShopButton, _game.GetMenu<ShopMenu>(), "Decorations");
        OpenAndClose(hud.ScreenshotButton, _game.GetMenu<ShareScreenshotMenu>());
        // Each pair consists of the type of an event and the screen on which it happened. The shop
        // causes four of them: its opening, the tab that it shows first, the tapped tab, and its
        // closing, which names the tab in the screen.
        Assert.Equal(
            [
                "settings ingame_menu", "close settings_menu",
                "storage ingame_menu", "close storage_menu",
                "shop ingame_menu", "shop_buildings shop_menu", "shop_decorations shop_menu", "close shop_decorations_menu",
                "screenshot ingame_menu", "close screenshotshare_menu",
            ],
            _events.GetValuePairs("ui", "type", "screen"));

        // Taps the tab, if there is one, between opening and closing. The wait comes first because
        // the buttons of the menu have to be in place before they are tapped.
        void OpenAndClose(Button openButton, WindowMenu menu, string? tab = null)
        {
            _game.Tap(openButton);
            _game.WaitForMenuAnimation();
            if (tab != null)
            {
                _game.Tap(tab);
            }

            _game.Tap(menu.CloseButton);
        }
    }

    /// <summary>At this level, only decorations are unlocked, so the shop opens on their tab.</summary>
    [Fact]
    public void ClosingTheShopDoesNotReportATabThatThePlayerHasNotSelected()
    {
        // The lowest unlock level of all decorations is just high enough for one of them to be
        // available.
        _game.Player.xpLevel = _game.Config.decoration.Values.Min(static decoration => decoration.unlockLevel);
        _game.ShowMenu(MenuType.Shop);
        Assert.Equal("decoration", UiUtils.Shop.GetCurrentTab());

        _game.Tap(_game.GetMenu<ShopMenu>().CloseButton);
        // The shop shows the decorations, but the player has tapped no tab, so the report still
        // names the buildings.
        Assert.Equal("close shop_buildings_menu", _events.GetValuePairs("ui", "type", "screen").Last());
    }

    [Fact]
    public void AMenuClosedBeforeItAppearsNeverAppears()
    {
        // No frame runs between the two calls, so the menu is closed while its opening is still
        // pending. The frames afterwards give it the chance to appear by mistake.
        _menus.PresentMenu(MenuType.Shop);
        _menus.Pop();
        _host.RunFrames(3);
        Assert.Equal([MenuType.InGame], VisibleMenus);
        Assert.False(_menus.isPresenting);
    }

    [Fact]
    public void OpeningAMenuClosesTheMenusAboveIt()
    {
        OpenShopWithPopup();
        // The HUD is already open below the shop and the popup. Presenting it returns to it
        // instead of adding it a second time, so it occurs once in the list below.
        Assert.NotNull(_menus.PresentMenu(MenuType.InGame));
        _host.RunFrames(2);
        Assert.Equal([MenuType.InGame, MenuType.Main], OpenMenus);
        Assert.Equal([MenuType.InGame], VisibleMenus);
    }

    [Fact]
    public void ReturningToTheFarmClosesAllMenus()
    {
        OpenShopWithPopup();
        // Stops at the HUD, not at the root menu below it.
        _menus.PopToRoot();
        Assert.Equal([MenuType.InGame, MenuType.Main], OpenMenus);

        // The HUD itself cannot be closed.
        _menus.PopToRoot();
        _menus.Pop();
        Assert.Equal([MenuType.InGame, MenuType.Main], OpenMenus);
    }

    [Fact]
    public void OnlyAnOverlayLeavesTheMenuBelowVisible()
    {
        // The settings are an overlay, but the credits are not.
        _menus.PresentMenu(MenuType.Settings);
        _host.RunFrames(2);
        _menus.PresentMenu(MenuType.Credits);
        _host.RunFrames(2);
        // The settings are still open below the credits but hidden, while the HUD stays visible.
        Assert.Equal([MenuType.InGame, MenuType.Credits], VisibleMenus);

        _menus.Pop();
        Assert.Equal([MenuType.InGame, MenuType.Settings], VisibleMenus);
    }

    [Fact]
    public void OnlyTheTopmostWindowHasACloseButton()
    {
        _menus.PresentMenu(MenuType.Shop);
        _host.RunFrames(2);
        Popup.ShowMessage("Sold", "It is gone.");
        _host.RunFrames(2);
        Assert.True(HasCloseButton<CustomPopupMenu>());
        Assert.False(HasCloseButton<ShopMenu>());

        _menus.Pop();
        Assert.True(HasCloseButton<ShopMenu>());

        // A popup that must not be closed gets no close button when a menu above it closes.
        Popup.ShowWaiting("A moment");
        _host.RunFrames(2);
        _menus.PresentMenu(MenuType.Settings);
        _host.RunFrames(2);
        _menus.Pop();
        // Closing the settings makes the waiting popup the topmost window again, which must not
        // bring back its close button.
        Assert.False(HasCloseButton<CustomPopupMenu>());

        bool HasCloseButton<TMenu>()
            where TMenu : WindowMenu
        {
            var closeButton = _game.GetMenu<TMenu>().CloseButton;
            var transform = closeButton.Object.Get<UiTransform>()!;
            // An active button may still be covered by another element, so the test also asks
            // whether the button is the topmost element at its centre.
            return closeButton.IsActive && EventSystem.IsTopmost(closeButton.Object, transform.ToScreen(transform.Area).Center);
        }
    }

    [Fact]
    public void ReturningToTheFarmStopsAtAHudAboveAnotherMenu()
    {
        // Builds a second manager, because in the game the HUD lies directly above the root menu.
        // Here the shop is opened between the two.
        var main = new TestMenu(MenuType.Main);
        var menus = new MenuManager { rootMenu = main };
        Ui.Canvas("other menus").With(menus).Children(
            Ui.Box("main").With(main),
            Ui.Box("shop").With(new TestMenu(MenuType.Shop)),
            Ui.Box("hud").With(new TestMenu(MenuType.InGame))).AddToScene();
        _host.RunFrames(2);
        menus.PresentMenu(MenuType.Shop);
        menus.PresentMenu(MenuType.InGame);
        _host.RunFrames(2);
        // Closes nothing: the HUD is on top already, and the shop below it is not reached.
        menus.PopToRoot();
        Assert.Equal(MenuType.InGame, menus.activeMenu?.type);

        // The shop is still open below the HUD, which cannot be closed.
        Assert.Null(menus.PresentMenu(MenuType.Shop));
        // The refused request must leave the order of the menus unchanged.
        Assert.Equal(MenuType.InGame, menus.activeMenu?.type);
    }

    [Fact]
    public void EscapeClosesMenuByMenuAndThenOpensTheSettings()
    {
        _menus.PresentMenu(MenuType.Shop);

        // The key is not handled until the menu is visible.
        Assert.False(_menus.HandleBackButton());
        _host.RunFrames(2);
        PressEscape();
        Assert.Equal([MenuType.InGame, MenuType.Main], OpenMenus);

        PressEscape();
        Assert.Equal([MenuType.Settings, MenuType.InGame, MenuType.Main], OpenMenus);

        // A dialog above the menus must be closed first.
        Ui.Canvas("question").Children(Ui.Box("paper", new BoxStyle("ui/panel")).Fill()).AddToScene();
        PressEscape();
        Assert.Equal([MenuType.Settings, MenuType.InGame, MenuType.Main], OpenMenus);

        void PressEscape()
        {
            // Adds the raw key event to the input queue. It takes effect in the frames that
            // follow, which also let a menu that it opens become visible.
            HostInput.Add(new InputEvent(InputKind.Key, Key: Key.Escape));
            _host.RunFrames(3);
        }
    }

    /// <summary>A key press that was meant for something else must not close a message unread or confirm a sale.</summary>
    [Fact]
    public void EnterPressesTheOnlyButtonOfAVisiblePopup()
    {
        var closeCount = 0;
        // Counts the calls instead of setting a flag, so that a message closed twice would be
        // noticed as well.
        Popup.ShowMessage(new Notice("Sold", "It is gone.") { OnClosed = () => closeCount++ });

        // The first press comes before the popup is visible.
        _host.PressKeys(Key.Enter);
        Assert.Equal(0, closeCount);

        // The test runs no frames of its own between the two presses. It relies on PressKeys to
        // advance the game far enough for the popup to appear.
        _host.PressKeys(Key.Enter);
        Assert.Equal(1, closeCount);
        Assert.Equal(MenuType.InGame, _menus.activeMenu!.type);
    }

    [Fact]
    public void EnterClosesAMessageAboutAPurchase()
    {
        PurchaseInformationController.Instance.ShowWithPurchaseDeferred(onHide: null);
        _host.RunFrames(2);
        Assert.Equal(MenuType.PurchaseInformation, _menus.activeMenu!.type);

        _host.PressKeys(Key.Enter);
        Assert.Equal(MenuType.InGame, _menus.activeMenu!.type);
    }

    [Fact]
    public void EnterDoesNotConfirmAQuestion()
    {
        // The callback of the confirmation fails the test, so a sale by key press cannot go
        // unnoticed.
        Popup.Confirm("Sell it?", "It will be gone.", "sell", static () => Assert.Fail("The key has confirmed the sale."));
        // Waits until the popup is certainly visible. Otherwise the key would be ignored for being
        // too early, and the test would prove nothing.
        _host.Run(1);
        _host.PressKeys(Key.Enter);
        Assert.Equal(MenuType.CustomPopup, _menus.activeMenu!.type);
    }

    /// <summary>
    /// Creates the starting point of the tests that close several menus at once, and asserts it, so
    /// that these tests cannot pass merely because nothing was open.
    /// </summary>
    private void OpenShopWithPopup()
    {
        _menus.PresentMenu(MenuType.Shop);
        _host.RunFrames(2);
        _menus.PresentMenu(MenuType.CustomPopup);
        _host.RunFrames(2);
        Assert.Equal([MenuType.CustomPopup, MenuType.Shop, MenuType.InGame, MenuType.Main], OpenMenus);
    }

    /// <summary>
    /// A menu without an animation: it reports completion as soon as it is presented, so the
    /// manager does not have to wait for it.
    /// </summary>
    private sealed class TestMenu(MenuType type) : Menu(type, isOverlay: true)
    {
        public override void Present(Action onComplete) => onComplete();
    }
}
