using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lies below all other menus. It is what one sees until the farm is ready.</summary>
public sealed class MainMenu() : Menu(MenuType.Main, isOverlay: false)
{
    internal static SceneObject Build() => Ui.Box("main menu").Fill().With(new MainMenu());

    /// <summary>The way out of the game.</summary>
    public override bool HandleBackButton()
    {
        GameLoop.Host.Minimise();
        return true;
    }
}
