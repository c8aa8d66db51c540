using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows a picture of the farm and hands it on.</summary>
public sealed class ShareScreenshotMenu() : WindowMenu(MenuType.ScreenshotShare, "screenshotshare_menu")
{
    internal static SceneObject Build()
    {
        var menu = new ShareScreenshotMenu();
        return Ui.Box("share", Looks.Shade).Fill().With<FadeIn>().With(menu).Children(
            Ui.Box("sheet", Looks.Window).BindSize("screenshotshare.size").With<PopIn>().Children(
                Ui.BoundImage("screenshotshare.image").Fill(sides: 36, top: 36, bottom: 190),
                Ui.SignButton("ui/share", "Share", Looks.Green).Bottom(60).BindClick("screenshotshare.sharebutton"),
                Ui.CloseButton(out menu.CloseButton)));
    }
}
