using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells about a plant, and sells it.</summary>
public sealed class ItemInfoMenu() : Menu(MenuType.ItemInfo, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new ItemInfoMenu();
        return Ui.Window("Plant", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
