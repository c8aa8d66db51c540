using System.Collections;
using System.Numerics;
using Nexo;
using Vrelworks.Orchado;

namespace MenuSystem;

/// <summary>Keeps the open menus in a chain, each over the one before, and shows them.</summary>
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

    /// <summary>A lesson lies over the display of the farm and gives way to all other menus.</summary>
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
        HostInput.DelayClicks();
        StartRoutine(Appear(below, menu, menu.Presentation));
        return menu;
    }

    /// <inheritdoc/>
    public void Pop()
    {
        var top = activeMenu;
        if (top is not { type: not MenuType.InGame, presentingMenu: { } below })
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

    /// <summary>Closes a menu, if it is open, with all that has come over it.</summary>
    public void Close(MenuType type)
    {
        if (IsOpen(_menus[type]) && PopTo(_menus[type]) != null)
        {
            Pop();
        }
    }

    /// <inheritdoc/>
    public void PopToRoot()
    {
        var last = default(Menu);
        while (activeMenu != last && activeMenu?.presentingMenu is { type: not MenuType.Main })
        {
            last = activeMenu;
            Pop();
        }
    }

    /// <summary>Passes the back key to the top menu; false while one is about to appear.</summary>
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

    /// <summary>Shows a menu before all others one frame after it was asked for, unless it was closed in the meantime.</summary>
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

    /// <summary>The keys do nothing while the player has something in hand, which would go on below the menu.</summary>
    private void OnKeyPressed(Key key)
    {
        if (key is not (Key.Back or Key.Enter) || isPresenting || Touch.IsTouched || IsInLesson || IsCovered())
        {
            return;
        }

        if (key == Key.Enter)
        {
            activeMenu?.HandleEnter();
        }
        else if (activeMenu?.PutAway() != true)
        {
            HandleBackButton();
        }
    }

    /// <summary>Whether something that is no menu lies over the menus, such as a question about the player's data.</summary>
    private bool IsCovered() =>
        EventSystem.RaycastAll(new Vector2(Screen.Width, Screen.Height) / 2) is [var topmost, ..] && topmost.Rectangle.Canvas?.Object != Object;

    private bool IsOpen(Menu menu)
    {
        var open = activeMenu;
        while (open != null && open != menu)
        {
            open = open.presentingMenu;
        }

        return open != null;
    }

    /// <summary>Closes what lies over an open menu. The display of the farm never closes, so what lies below it is out of reach.</summary>
    private Menu? PopTo(Menu menu)
    {
        while (activeMenu != menu)
        {
            var last = activeMenu;
            Pop();
            if (activeMenu == last)
            {
                return null;
            }
        }

        return menu;
    }
}
