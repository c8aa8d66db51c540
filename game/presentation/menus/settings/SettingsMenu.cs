using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Switches for sound and music, and the ways out of the game.</summary>
public sealed class SettingsMenu() : Menu(MenuType.Settings, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new SettingsMenu();
        return Ui.Window("Settings", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
