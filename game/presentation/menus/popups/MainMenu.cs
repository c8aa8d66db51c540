using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lies below all other menus and shows nothing itself.</summary>
public sealed class MainMenu() : Menu(MenuType.Main, isOverlay: false)
{
    internal static SceneObject Build() => Ui.Box("main menu").Fill().With(new MainMenu());

    public override void Present(Action onComplete) => onComplete();

    /// <summary>For a button that a scene may hang into this menu; the menu itself has nothing to answer.</summary>
    public void OnOKButtonClicked()
    {
    }

    /// <summary>The way out of the game.</summary>
    public override bool HandleBackButton()
    {
        Application.SendToBackground();
        return true;
    }
}
