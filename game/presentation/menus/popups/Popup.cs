using MenuSystem;

namespace Vrelworks.Orchado;

/// <summary>How the game speaks to the player: it tells something, asks before something happens, or waits for others.</summary>
public static class Popup
{
    private const float Height = 500;
    private const float WaitingHeight = 400;

    private static MenuManager Menus => Main.GetInstance().menuManager;

    public static void Tell(string title, string text) => Tell(new Notice(title, text));

    public static void Tell(Notice notice)
    {
        Action close = Close;
        var (bad, good) = notice.IsFailure ? (close, null) : (default(Action), close);
        UiUtils.ShowCustomPopup(
            notice.Title, notice.Text, notice.Okay, bad, notice.Okay, good, Height, !notice.MustBeAnswered, notice.Fields, notice.Speaker, notice.Words);

        void Close()
        {
            Menus.Pop();
            notice.Then?.Invoke();
        }
    }

    /// <summary>Asks before something happens that cannot be undone.</summary>
    /// <param name="yes">Stands on the button that lets it happen.</param>
    /// <param name="act">Lets it happen; the popup closes afterwards.</param>
    public static void Ask(string title, string text, string yes, Action act)
    {
        UiUtils.ShowCustomPopup(title, text, "no", Menus.Pop, yes, Act, Height, true, isFinal: true);

        void Act()
        {
            act();
            Menus.Pop();
        }
    }

    /// <summary>Shows that others are at work. Nothing can be done until <see cref="EndWait"/>.</summary>
    public static void Wait(string text) => UiUtils.ShowCustomPopup("", text, "", null, "", null, WaitingHeight, false);

    /// <summary>Closes what <see cref="Wait"/> has opened: nobody else can.</summary>
    public static void EndWait() => Menus.Close(MenuType.CustomPopup);
}
