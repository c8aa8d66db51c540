using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>The root of the menu stack, which has no visible content.</summary>
public sealed class MainMenu() : Menu(MenuType.Main, isOverlay: false)
{
    internal static SceneObject Build() => Ui.Box("main menu").Fill().With(new MainMenu());

    public override void Present(Action onComplete) => onComplete();

    /// <summary>Does nothing. Exists for scenes that add an OK button to this menu.</summary>
    public void OnOKButtonClicked()
    {
    }

    /// <summary>Sends the game to the background.</summary>
    public override bool HandleBackButton()
    {
        Application.SendToBackground();
        return true;
    }
}
