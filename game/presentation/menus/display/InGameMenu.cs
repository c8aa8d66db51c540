using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>What stands around the farm while one plays.</summary>
public sealed class InGameMenu() : Menu(MenuType.InGame, isOverlay: false)
{
    internal static SceneObject Build() => Ui.Box("farm display").Fill().With(new InGameMenu());

    public override void OnMenuDidAppear()
    {
        base.OnMenuDidAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.GRID_SELECTING);
    }

    public override bool HandleBackButton()
    {
        menuManager.PresentMenu(MenuType.Settings);
        return true;
    }
}
