using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the booster pack while its time runs.</summary>
public sealed class BoosterPackMenu() : Menu(MenuType.BoosterPack, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new BoosterPackMenu();
        return Ui.Window("Booster pack", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
