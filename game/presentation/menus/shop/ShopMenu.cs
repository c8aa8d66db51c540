using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Sells buildings, decorations and animals.</summary>
public sealed class ShopMenu() : Menu(MenuType.Shop, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new ShopMenu();
        return Ui.Window("Shop", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
