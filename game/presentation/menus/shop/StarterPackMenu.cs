using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the starter pack while its time runs.</summary>
public sealed class StarterPackMenu() : Menu(MenuType.StarterPack, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new StarterPackMenu();
        return Ui.Window("Starter pack", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
