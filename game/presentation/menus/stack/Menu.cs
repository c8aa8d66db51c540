using Nexo;

namespace MenuSystem;

/// <summary>A full-screen part of the user interface. All menus are created at startup and activated when opened.</summary>
/// <param name="type">Identifies the menu in <see cref="MenuManager"/>.</param>
/// <param name="isOverlay">Whether the menu below remains visible.</param>
public abstract class Menu(MenuType type, bool isOverlay) : Component
{
    public MenuType type { get; } = type;

    public bool isOverlay { get; } = isOverlay;

    /// <summary>Whether the menu is currently appearing or disappearing.</summary>
    public bool isAnimating { get; protected set; }

    /// <summary>The menu below this one. Null if this menu is closed or the root of the stack.</summary>
    public Menu? presentingMenu { get; internal set; }

    /// <summary>The menu directly above this one, or null.</summary>
    public Menu? presentedMenu { get; internal set; }

    protected IMenuManager menuManager { get; private set; } = null!;

    /// <summary>
    /// A number that changes each time the menu is opened or closed. A menu appears one frame after it was opened, unless this number has
    /// changed in the meantime.
    /// </summary>
    internal int PresentationId { get; set; }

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

    /// <summary>Called at the start of each touch while the menu is on top, before the farm receives the touch.</summary>
    public virtual void OnTouchStarted()
    {
    }

    /// <summary>
    /// Closes the menu's open tooltip, and returns whether there was one. The back key does this before it closes the menu itself.
    /// </summary>
    public virtual bool TryCloseTooltip() => false;

    /// <summary>Handles the back key. Closes the menu by default. Returns false if nothing was done.</summary>
    public virtual bool HandleBackButton()
    {
        if (isAnimating || menuManager.rootMenu == this)
        {
            return false;
        }

        menuManager.Pop();
        return true;
    }

    /// <summary>
    /// Handles the Enter key if no button has the keyboard focus. Does nothing in most menus, so that a stray key cannot buy or accept
    /// anything.
    /// </summary>
    public virtual void HandleEnter()
    {
    }

    /// <summary>Plays the menu's opening animation, then calls <paramref name="onComplete"/>.</summary>
    public abstract void Present(Action onComplete);
}
