using MenuSystem;

namespace Vrelworks.Orchado;

/// <summary>Shows dialogs that inform the player, ask for confirmation or block the game while it is waiting.</summary>
public static class Popup
{
    private const float Height = 500;
    private const float WaitingHeight = 400;

    private static MenuManager Menus => Main.GetInstance().menuManager;

    public static void Tell(string title, string text) => Tell(new Notice(title, text));

    public static void Tell(Notice notice)
    {
        // The first button is brown and the second one green.
        Action? failureAction = notice.IsFailure ? Close : null;
        Action? successAction = notice.IsFailure ? null : Close;
        UiUtils.ShowCustomPopup(
            notice.Title,
            notice.Text,
            notice.Okay,
            failureAction,
            notice.Okay,
            successAction,
            Height,
            showCloseButton: !notice.MustBeAnswered,
            notice.Fields,
            notice.Speaker,
            notice.Words);

        void Close()
        {
            Menus.Pop();
            notice.Then?.Invoke();
        }
    }

    /// <summary>Asks the player to confirm an action that cannot be undone.</summary>
    /// <param name="yes">The text on the button that confirms the action.</param>
    /// <param name="act">The action. The dialog closes after it.</param>
    public static void Ask(string title, string text, string yes, Action act)
    {
        UiUtils.ShowCustomPopup(title, text, "no", Menus.Pop, yes, Act, Height, showCloseButton: true, isFinal: true);

        void Act()
        {
            act();
            Menus.Pop();
        }
    }

    /// <summary>Shows a dialog that blocks the game until <see cref="EndWait"/> is called.</summary>
    public static void Wait(string text) => UiUtils.ShowCustomPopup("", text, "", null, "", null, WaitingHeight, showCloseButton: false);

    /// <summary>Closes the dialog that <see cref="Wait"/> has opened. The player cannot close it.</summary>
    public static void EndWait() => Menus.Close(MenuType.CustomPopup);
}
