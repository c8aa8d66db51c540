using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells about a pen, feeds its animals and sells it.</summary>
public sealed class AnimalInfoMenu() : Menu(MenuType.AnimalInfo, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new AnimalInfoMenu();
        return Ui.Window("Pen", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
