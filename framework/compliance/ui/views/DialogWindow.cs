using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Builds the dialog windows.</summary>
internal static class DialogWindow
{
    public const float TextWidth = 780;

    public static UiBuilder Build(string title, Action? onClose)
    {
        UiBuilder window;
        if (onClose == null)
        {
            window = Ui.Window(title, Dialog.Width);
        }
        else
        {
            window = Ui.Window(title, Dialog.Width, out var closeButton);
            closeButton.Clicked += onClose;
        }

        return window.With<Modal>().With(new DialogKeyHandler(onClose)).With<LongTextFitter>();
    }

    /// <summary>Shows a logo above the window. Does nothing if <paramref name="logo"/> is null.</summary>
    public static UiBuilder WithLogo(this UiBuilder window, string? logo, float distanceAbove = 118)
    {
        if (logo != null)
        {
            SceneObject logoImage = Ui.Image(logo).Size(480, 180).IgnoreLayout().Top(-distanceAbove);
            logoImage.SetParent(GetPanel(window));
        }

        return window;
    }

    /// <summary>
    /// Positions the window on the start screen. The start screen's image is not dimmed, and as much of it as possible stays visible.
    /// </summary>
    public static UiBuilder PlaceOnStartScreen(this UiBuilder window)
    {
        window.With<StartScreenPosition>();
        return window.Tint(Styles.Blocker.Color).With<Image>(static veil => veil.OpacityOutsideScreen = 0);
    }

    private static SceneObject GetPanel(UiBuilder window) => window.Object.GetChild(0);
}
