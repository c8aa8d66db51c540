using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Says something and asks for an answer.</summary>
public sealed class CustomPopupMenu() : Menu(MenuType.CustomPopup, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new CustomPopupMenu();
        return Ui.Window("Info", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
