using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows a picture of the farm and hands it on.</summary>
public sealed class ShareScreenshotMenu() : WindowMenu(MenuType.ScreenshotShare, "screenshotshare_menu")
{
    private const float Border = 58;
    private const float Foot = 218;

    private Rectangle _sheet = null!;

    internal static SceneObject Build()
    {
        var menu = new ShareScreenshotMenu();
        return Ui.Shade("share").With(menu).AdaptToWindow(_ => menu.Frame()).Children(
            Ui.Box("sheet", Styles.Window).With<PopIn>().StoreIn(out menu._sheet).Children(
                Ui.BoundImage("screenshotshare.image").Fill(Border, Border, Foot),
                Ui.IconTextButton("ui/share", "Share", Styles.Green).Bottom(60).BindClick("screenshotshare.sharebutton"),
                Ui.CloseButton(out menu.CloseButton)));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        Frame();
    }

    /// <summary>In a window that has changed, there is other room.</summary>
    private void Frame()
    {
        if (UiUtils.uiContext.GetValue<Sprite>("screenshotshare.image") is { } picture)
        {
            UiUtils.FitScreenshot(picture);
            Frame(picture.Size, UiUtils.uiContext.GetValue<Vector2>("screenshotshare.size"));
        }
    }

    /// <summary>Lays the sheet around the picture with equal borders, as large as there is room.</summary>
    private void Frame(Vector2 picture, Vector2 room)
    {
        var frame = new Vector2(2 * Border, Border + Foot);
        var free = (room - frame) / picture;
        (_sheet.FitsWidth, _sheet.FitsHeight) = (false, false);
        _sheet.SizeDelta = (picture * MathF.Min(free.X, free.Y)) + frame;
    }
}
