using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows what was merged for the first time.</summary>
public sealed class ItemDiscoveredMenu() : Menu(MenuType.ItemDiscovered, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new ItemDiscoveredMenu();
        return Ui.Window("Discovered", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
