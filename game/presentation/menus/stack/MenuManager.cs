using System.Collections;
using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace MenuSystem;

/// <summary>Manages the stack of open menus, which are linked through <see cref="Menu.presentingMenu"/>.</summary>
public class MenuManager : Component, IMenuManager
{
    private readonly Dictionary<MenuType, Menu> _menus = [];
    private int _pendingMenuCount;

    public Menu? rootMenu { get; set; }

    public Menu? activeMenu
    {
        get;
        private set
        {
            field = value;
            EngineConsole.Log($"The menu {value?.type} is open.");
        }
    }

    public bool isPresenting => _pendingMenuCount > 0;

    /// <summary>Whether a lesson is visible on the farm or about to appear. Lessons are hidden while a menu covers the farm.</summary>
    private bool IsLessonActive => activeMenu?.type == MenuType.InGame && Main.tutorialController is { IsLessonVisibleOrStarting: true };

    /// <inheritdoc/>
    public Menu? PresentMenu(MenuType type)
    {
        if (!_menus.TryGetValue(type, out var menu))
        {
            throw new ArgumentException($"There is no menu '{type}'.", nameof(type));
        }

        if (!menu.Exists() || menu == activeMenu)
        {
            return null;
        }

        if (IsOpen(menu))
        {
            return TryCloseMenusAbove(menu) ? menu : null;
        }

        var menuBelow = activeMenu;
        if (menuBelow != null)
        {
            menuBelow.presentedMenu = menu;
        }

        menu.presentingMenu = menuBelow;
        menu.PresentationId++;
        activeMenu = menu;
        _pendingMenuCount++;

        // The player must see the menu before they can click something in it.
        HostInput.DelayClicks();
        StartCoroutine(ShowInNextFrame(menuBelow, menu, menu.PresentationId));
        return menu;
    }

    /// <inheritdoc/>
    public void Pop()
    {
        var topMenu = activeMenu;
        var menuBelow = topMenu?.presentingMenu;
        if (topMenu == null || menuBelow == null || topMenu.type == MenuType.InGame)
        {
            return;
        }

        menuBelow.presentedMenu = null;
        topMenu.presentingMenu = null;

        // If the menu has not appeared yet, this cancels its appearance.
        topMenu.PresentationId++;
        activeMenu = menuBelow;
        NotifyWillChange(topMenu, menuBelow);
        NotifyDidChange(topMenu, menuBelow);
    }

    /// <summary>Closes a menu and all menus above it. Does nothing if the menu is not open.</summary>
    public void Close(MenuType type)
    {
        if (!IsOpen(_menus[type]))
        {
            return;
        }

        // If the HUD is above the menu, the menu cannot be closed.
        if (TryCloseMenusAbove(_menus[type]))
        {
            Pop();
        }
    }

    /// <inheritdoc/>
    public void PopToRoot()
    {
        // The in-game menu never closes, so stop when Pop has no effect.
        Menu? previous = null;
        while (activeMenu != previous && activeMenu?.presentingMenu is { type: not MenuType.Main })
        {
            previous = activeMenu;
            Pop();
        }
    }

    /// <summary>
    /// Passes the back key to the top menu. Returns false if the menu has ignored the key, or if another menu is about to appear.
    /// </summary>
    public bool HandleBackButton() => !isPresenting && activeMenu?.HandleBackButton() == true;

    protected override void OnEnabled()
    {
        HostInput.KeyPressed += OnKeyPressed;
        Touch.FingerDown += OnFingerDown;
    }

    protected override void OnDisabled()
    {
        HostInput.KeyPressed -= OnKeyPressed;
        Touch.FingerDown -= OnFingerDown;
    }

    protected override void OnStart()
    {
        foreach (var menu in Object.GetAllInChildren<Menu>(includeInactive: true))
        {
            menu.Init(this);
            _menus.Add(menu.type, menu);
        }

        PresentMenu(rootMenu!.type);
    }

    private static void NotifyWillChange(Menu? closing, Menu opening)
    {
        closing?.OnMenuWillDisappear();
        opening.OnMenuWillAppear();
    }

    private static void NotifyDidChange(Menu? closing, Menu opening)
    {
        closing?.OnMenuDidDisappear();
        opening.OnMenuDidAppear();
    }

    /// <summary>Shows a menu in front of all others in the next frame, unless it has been closed in the meantime.</summary>
    private IEnumerator ShowInNextFrame(Menu? menuBelow, Menu menu, int presentationId)
    {
        yield return null;
        if (menu.PresentationId != presentationId || !menu.Exists())
        {
            _pendingMenuCount--;
            yield break;
        }

        menu.Object.MakeLastSibling();

        // The menu must appear even if an exception is thrown here. Otherwise, isPresenting would stay true.
        try
        {
            NotifyWillChange(menuBelow, menu);
        }
        finally
        {
            menu.Present(() =>
            {
                _pendingMenuCount--;
                NotifyDidChange(menuBelow, menu);
            });
        }
    }

    private void OnFingerDown(Finger finger) => activeMenu?.OnTouchStarted();

    /// <summary>
    /// Handles the back and Enter keys. Ignores them while the player is dragging something, because the drag would continue below the
    /// menu.
    /// </summary>
    private void OnKeyPressed(Key key)
    {
        var isHandledKey = key is Key.Escape or Key.Enter;
        if (!isHandledKey || isPresenting || Touch.IsTouched || IsLessonActive || IsCoveredByOtherUi())
        {
            return;
        }

        if (key == Key.Enter)
        {
            activeMenu?.HandleEnter();
            return;
        }

        var hasClosedTooltip = activeMenu?.TryCloseTooltip() == true;
        if (!hasClosedTooltip)
        {
            HandleBackButton();
        }
    }

    /// <summary>Whether something outside the menu system covers the menus, such as a consent dialog.</summary>
    private bool IsCoveredByOtherUi()
    {
        var screenCenter = new Vector2(Screen.Width, Screen.Height) / 2;
        var topHit = EventSystem.RaycastAll(screenCenter).FirstOrDefault();
        return topHit != null && topHit.UiTransform.Canvas?.Object != Object;
    }

    private bool IsOpen(Menu menu)
    {
        var current = activeMenu;
        while (current != null && current != menu)
        {
            current = current.presentingMenu;
        }

        return current != null;
    }

    /// <summary>
    /// Closes all menus above an open menu. Returns false if the HUD is one of them, because the HUD never closes.
    /// </summary>
    private bool TryCloseMenusAbove(Menu menu)
    {
        while (activeMenu != menu)
        {
            var previous = activeMenu;
            Pop();
            if (activeMenu == previous)
            {
                return false;
            }
        }

        return true;
    }
}
