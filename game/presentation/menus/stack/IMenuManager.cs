namespace MenuSystem;

/// <summary>What a menu sees of the manager that opens and closes it.</summary>
public interface IMenuManager
{
    Menu? rootMenu { get; }

    /// <summary>The menu on top of all others.</summary>
    Menu? activeMenu { get; }

    /// <summary>True until a menu that was asked for has appeared.</summary>
    bool isPresenting { get; }

    /// <summary>Closes the top menu and reveals the one below.</summary>
    void Pop();

    /// <summary>Closes everything down to the first menu above the root.</summary>
    void PopToRoot();

    /// <summary>Opens a menu on top of the others. Its links change at once, what one sees a frame later.</summary>
    Menu? PresentMenu(MenuType type);

    bool HandleBackButton();
}
