using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows a picture of the farm and hands it on.</summary>
public sealed class ShareScreenshotMenu() : Menu(MenuType.ScreenshotShare, isOverlay: true)
{
    public Button CloseButton = null!;

    internal static SceneObject Build()
    {
        var menu = new ShareScreenshotMenu();
        return Ui.Window("Your farm", 860, out menu.CloseButton).With(menu);
    }

    protected override void OnStart() => CloseButton.Clicked += menuManager.Pop;
}
