using MenuSystem;

namespace Vrelworks.Orchado;

/// <summary>Shows dialogs that inform the player, ask for confirmation or block the game while it is waiting.</summary>
public static class Popup
{
    private const float Height = 500;
    private const float WaitingHeight = 400;

    private static MenuManager Menus => Main.GetInstance().menuManager;

    public static void ShowMessage(string title, string text) => ShowMessage(new Notice(title, text));

    public static void ShowMessage(Notice notice)
    {
        // Errors use the first button, which is brown, and all other notices the second one, which is green.
        Action? failureAction = notice.IsFailure ? Close : null;
        Action? successAction = notice.IsFailure ? null : Close;
        UiUtils.ShowCustomPopup(
            notice.Title,
            notice.Text,
            notice.ButtonText,
            failureAction,
            notice.ButtonText,
            successAction,
            Height,
            showCloseButton: !notice.HidesCloseButton,
            notice.RequiredArea,
            notice.SpeakerSprite,
            notice.SpeakerText);

        void Close()
        {
            Menus.Pop();
            notice.OnClosed?.Invoke();
        }
    }

    /// <summary>Asks the player to confirm an action that cannot be undone.</summary>
    /// <param name="confirmText">The text on the button that confirms the action.</param>
    /// <param name="confirmedAction">Runs when the player has confirmed. The dialog closes afterwards.</param>
    public static void Confirm(string title, string text, string confirmText, Action confirmedAction)
    {
        UiUtils.ShowCustomPopup(title, text, "no", Menus.Pop, confirmText, RunAndClose, Height, showCloseButton: true, isIrreversible: true);

        void RunAndClose()
        {
            confirmedAction();
            Menus.Pop();
        }
    }

    /// <summary>Shows a dialog that blocks the game until <see cref="HideWaiting"/> is called.</summary>
    public static void ShowWaiting(string text) => UiUtils.ShowCustomPopup(
        title: "",
        text,
        button1Text: "",
        option1: null,
        button2Text: "",
        option2: null,
        WaitingHeight,
        showCloseButton: false);

    /// <summary>Closes the dialog that <see cref="ShowWaiting"/> has opened. The player cannot close it.</summary>
    public static void HideWaiting() => Menus.Close(MenuType.CustomPopup);
}
