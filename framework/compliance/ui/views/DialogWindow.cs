using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The sheets on which dialogs are written.</summary>
internal static class DialogWindow
{
    public const float TextWidth = 780;

    public static UiBuilder Build(string title, Action? leave)
    {
        UiBuilder window;
        if (leave == null)
        {
            window = Ui.Window(title, Dialog.Width);
        }
        else
        {
            window = Ui.Window(title, Dialog.Width, out var cross);
            cross.Clicked += leave;
        }

        return window.With<Modal>().With(new DialogKeys(leave)).With<RoomForReading>();
    }

    /// <summary>Puts the name of the game, if there is one to show, over a sheet.</summary>
    public static UiBuilder WithLogo(this UiBuilder window, string? logo, float above = 118)
    {
        if (logo != null)
        {
            SceneObject name = Ui.Image(logo).Size(480, 180).Free().Top(-above);
            name.SetParent(Sheet(window));
        }

        return window;
    }

    /// <summary>Leaves what lies behind the window as bright as it is, and as much of it as possible in sight.</summary>
    public static UiBuilder AtFoot(this UiBuilder window)
    {
        window.With<FootOfPicture>();
        return window.Tint(Styles.Blocker.Color).With<Image>(static veil => veil.Spill = 0);
    }

    private static SceneObject Sheet(UiBuilder window) => window.Object.Child(0);
}
