using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Announces a new level and what it unlocks.</summary>
public sealed class LevelUpMenu() : Menu(MenuType.LevelUp, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new LevelUpMenu();
        return Ui.Window("Level up", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
