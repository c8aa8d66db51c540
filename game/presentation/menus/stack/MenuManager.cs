using System.Collections;
using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace MenuSystem;

/// <summary>Manages the stack of open menus, which are linked through <see cref="Menu.presentingMenu"/>.</summary>
public class MenuManager : Component, IMenuManager
{
    private readonly Dictionary<MenuType, Menu> _menus = [];
    private int _pending;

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

    public bool isPresenting => _pending > 0;

    /// <summary>Whether a lesson is running over the farm. Lessons are hidden while any other menu is open.</summary>
    private bool IsInLesson => activeMenu?.type == MenuType.InGame && Main.tutorialController?.activeTutorial != null;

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
            return PopTo(menu);
        }

        var below = activeMenu;
        if (below != null)
        {
            below.presentedMenu = menu;
        }

        menu.presentingMenu = below;
        menu.Presentation++;
        activeMenu = menu;
        _pending++;
        HostInput.HoldClicks();
        StartRoutine(Appear(below, menu, menu.Presentation));
        return menu;
    }

    /// <inheritdoc/>
    public void Pop()
    {
        var top = activeMenu;
        var below = top?.presentingMenu;
        if (top == null || below == null || top.type == MenuType.InGame)
        {
            return;
        }

        below.presentedMenu = null;
        top.presentingMenu = null;
        top.Presentation++;
        activeMenu = below;
        Leave(top, below);
        Arrive(top, below);
    }

    /// <summary>Closes a menu and all menus above it. Does nothing if the menu is not open.</summary>
    public void Close(MenuType type)
    {
        if (!IsOpen(_menus[type]))
        {
            return;
        }

        var menu = PopTo(_menus[type]);
        if (menu != null)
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

    /// <summary>Passes the back key to the top menu. Returns false while a menu is about to appear.</summary>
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
        foreach (var menu in Object.GetAllInChildren<Menu>(true))
        {
            menu.Init(this);
            _menus.Add(menu.type, menu);
        }

        PresentMenu(rootMenu!.type);
    }

    private static void Leave(Menu? from, Menu to)
    {
        from?.OnMenuWillDisappear();
        to.OnMenuWillAppear();
    }

    private static void Arrive(Menu? from, Menu to)
    {
        from?.OnMenuDidDisappear();
        to.OnMenuDidAppear();
    }

    /// <summary>Shows a menu in front of all others in the next frame, unless it has been closed in the meantime.</summary>
    private IEnumerator Appear(Menu? below, Menu menu, int presentation)
    {
        yield return null;
        if (menu.Presentation != presentation || !menu.Exists())
        {
            _pending--;
            yield break;
        }

        menu.Object.MoveToLast();
        try
        {
            Leave(below, menu);
        }
        finally
        {
            menu.Present(() =>
            {
                _pending--;
                Arrive(below, menu);
            });
        }
    }

    private void OnFingerDown(Finger finger) => activeMenu?.OnTouch();

    /// <summary>
    /// Handles back and Enter. Ignores them while the player is dragging something, because the drag would continue below the menu.
    /// </summary>
    private void OnKeyPressed(Key key)
    {
        var isHandledKey = key is Key.Back or Key.Enter;
        if (!isHandledKey || isPresenting || Touch.IsTouched || IsInLesson || IsCovered())
        {
            return;
        }

        if (key == Key.Enter)
        {
            activeMenu?.HandleEnter();
            return;
        }

        var hasClosedTooltip = activeMenu?.PutAway() == true;
        if (!hasClosedTooltip)
        {
            HandleBackButton();
        }
    }

    /// <summary>Whether something outside the menu system covers the menus, such as a consent dialog.</summary>
    private bool IsCovered()
    {
        var center = new Vector2(Screen.Width, Screen.Height) / 2;
        var topHit = EventSystem.RaycastAll(center).FirstOrDefault();
        return topHit != null && topHit.Rectangle.Canvas?.Object != Object;
    }

    private bool IsOpen(Menu menu)
    {
        var open = activeMenu;
        while (open != null && open != menu)
        {
            open = open.presentingMenu;
        }

        return open != null;
    }

    /// <summary>
    /// Closes all menus above an open menu. Returns null if that is impossible, because the in-game menu between them never closes.
    /// </summary>
    private Menu? PopTo(Menu menu)
    {
        while (activeMenu != menu)
        {
            var previous = activeMenu;
            Pop();
            if (activeMenu == previous)
            {
                return null;
            }
        }

        return menu;
    }
}
