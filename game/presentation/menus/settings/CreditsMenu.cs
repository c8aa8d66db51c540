using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Names those who made the game.</summary>
public sealed class CreditsMenu() : Menu(MenuType.Credits, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new CreditsMenu();
        return Ui.Window("Credits", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
