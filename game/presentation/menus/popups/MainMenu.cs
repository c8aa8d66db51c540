using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lies below all other menus and shows nothing itself.</summary>
public sealed class MainMenu() : Menu(MenuType.Main, isOverlay: false)
{
    internal static SceneObject Build() => Ui.Box("main menu").Fill().With(new MainMenu());

    /// <summary>The way out of the game.</summary>
    public override bool HandleBackButton()
    {
        Application.SendToBackground();
        return true;
    }
}
