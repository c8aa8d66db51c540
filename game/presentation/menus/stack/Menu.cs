using Nexo;

namespace MenuSystem;

/// <summary>A screen of the interface. All menus exist from the start; opening one switches its object on.</summary>
/// <param name="type">The name under which the manager opens this menu.</param>
/// <param name="isOverlay">Whether the menu below stays visible.</param>
public abstract class Menu(MenuType type, bool isOverlay) : Component
{
    public MenuType type { get; } = type;

    public bool isOverlay { get; } = isOverlay;

    /// <summary>True between the start of an appearance or disappearance and its end.</summary>
    public bool isAnimating { get; protected set; }

    /// <summary>The menu below this one while it is open.</summary>
    public Menu? presentingMenu { get; internal set; }

    /// <summary>The menu on top of this one.</summary>
    public Menu? presentedMenu { get; internal set; }

    protected IMenuManager menuManager { get; private set; } = null!;

    /// <summary>Grows each time the menu is opened or closed, so that a late switch knows whether it is still wanted.</summary>
    internal int Presentation { get; set; }

    public virtual void Init(IMenuManager menuManager) => this.menuManager = menuManager;

    public virtual void OnMenuWillAppear()
    {
        isAnimating = true;
        Object.SetActive(true);
    }

    public virtual void OnMenuWillDisappear()
    {
        isAnimating = true;
        if (presentedMenu is not { isOverlay: true })
        {
            Object.SetActive(false);
        }
    }

    public virtual void OnMenuDidAppear() => isAnimating = false;

    public virtual void OnMenuDidDisappear() => isAnimating = false;

    /// <summary>Told of each touch that begins while the menu is on top, before the farm hears of it.</summary>
    public virtual void OnTouch()
    {
    }

    /// <summary>Closes what the player has opened in the menu itself, before the back key is for the menu; false when nothing is open.</summary>
    public virtual bool PutAway() => false;

    /// <summary>Answers the back key; false when nothing was done.</summary>
    public virtual bool HandleBackButton()
    {
        if (isAnimating || menuManager.rootMenu == this)
        {
            return false;
        }

        menuManager.Pop();
        return true;
    }

    /// <summary>Answers Enter where no button has the keyboard. Most menus wait for one, so that nobody buys or accepts with a stray key.</summary>
    public virtual void HandleEnter()
    {
    }

    /// <summary>Plays the transition of this menu and then calls back.</summary>
    public abstract void Present(Action onComplete);
}
