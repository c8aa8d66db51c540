namespace MenuSystem;

/// <summary>Opens and closes menus, which are organised as a stack.</summary>
public interface IMenuManager
{
    Menu? rootMenu { get; }

    /// <summary>The menu on top of the stack, or null if there is none.</summary>
    Menu? activeMenu { get; }

    /// <summary>Whether a menu has been requested but has not appeared yet.</summary>
    bool isPresenting { get; }

    /// <summary>Closes the top menu and shows the one below it.</summary>
    void Pop();

    /// <summary>Closes all menus except the root and the first menu above it.</summary>
    void PopToRoot();

    /// <summary>
    /// Opens a menu on top of the others. If the menu is already open, closes the menus above it instead. Returns null if the menu is
    /// already on top or cannot be opened.
    /// </summary>
    /// <remarks>The stack changes immediately, but a newly opened menu becomes visible in the next frame.</remarks>
    Menu? PresentMenu(MenuType type);

    bool HandleBackButton();
}
