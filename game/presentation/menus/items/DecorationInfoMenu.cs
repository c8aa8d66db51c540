using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells about a decoration, and sells it.</summary>
public sealed class DecorationInfoMenu() : Menu(MenuType.DecorationInfo, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new DecorationInfoMenu();
        return Ui.Window("Decoration", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
