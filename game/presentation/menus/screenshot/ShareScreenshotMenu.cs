using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows a screenshot of the farm, which the player can share.</summary>
public sealed class ShareScreenshotMenu() : WindowMenu(MenuType.ScreenshotShare, "screenshotshare_menu")
{
    private const float Border = 58;
    private const float FooterHeight = 218;

    private UiTransform _sheet = null!;

    internal static SceneObject Build()
    {
        var menu = new ShareScreenshotMenu();
        return Ui.Backdrop("share").With(menu).AdaptToWindow(_ => menu.FitSheet()).Children(
            Ui.Box("sheet", Styles.Window).With<PopIn>().StoreIn(out menu._sheet).Children(
                Ui.BoundImage("screenshotshare.image").Fill(Border, Border, FooterHeight),
                Ui.IconTextButton("ui/share", "Share", Styles.Green).Bottom(60).BindClick("screenshotshare.sharebutton"),
                Ui.CloseButton(out menu.CloseButton)));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        FitSheet();
    }

    /// <summary>Fits the menu's panel to the current window size.</summary>
    private void FitSheet()
    {
        if (UiUtils.uiContext.GetValue<Sprite>("screenshotshare.image") is { } screenshot)
        {
            UiUtils.UpdateScreenshotSize(screenshot);
            ResizeSheet(screenshot.Size, UiUtils.uiContext.GetValue<Vector2>("screenshotshare.size"));
        }
    }

    /// <summary>
    /// Resizes the menu's panel to the largest size that fits, with equal borders above and beside the image. The space below the image is
    /// larger, because it contains the button.
    /// </summary>
    private void ResizeSheet(Vector2 screenshotSize, Vector2 maxSheetSize)
    {
        var borders = new Vector2(2 * Border, Border + FooterHeight);
        var maxScale = (maxSheetSize - borders) / screenshotSize;
        _sheet.FitsContentWidth = false;
        _sheet.FitsContentHeight = false;
        _sheet.SizeDelta = (screenshotSize * MathF.Min(maxScale.X, maxScale.Y)) + borders;
    }
}
