using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lists what a building can make.</summary>
public sealed class BuildingMenu() : Menu(MenuType.Building, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new BuildingMenu();
        return Ui.Window("Building", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
