using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows what is in store.</summary>
public sealed class StorageMenu() : Menu(MenuType.Storage, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new StorageMenu();
        return Ui.Window("Storage", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
