using Nexo;

namespace MenuSystem;

/// <summary>Keeps the open menus in a chain and shows the top one.</summary>
public class MenuManager : Component
{
    public Menu? PresentMenu(MenuType type) => null;

    /// <summary>Closes the top menu.</summary>
    public void Pop()
    {
    }

    public void PopToRoot()
    {
    }
}
