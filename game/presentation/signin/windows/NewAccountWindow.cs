using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants a new account.</summary>
internal static class NewAccountWindow
{
    /// <param name="asksAboutNews">Whether he may have letters with news as well.</param>
    /// <param name="create">Told whether he wants them; false when he was not asked.</param>
    public static void Ask(SignInScreen screen, string address, bool asksAboutNews, Action<bool> create, Action giveUp)
    {
        var question = new Question(screen, "New account", giveUp);
        Toggle? wantsNews = null;
        question.Ask(
            Ui.Saying("Nobody plays with this address yet:"),
            Ui.LoginName(address),
            Ui.Saying("Shall it be your account?"),
            asksAboutNews ? Ui.Switch("Send me letters with news and offers", out wantsNews) : null,
            Ui.DialogButtons(
                Ui.Button("No, thanks", Styles.Wood).OnClick(question.GiveUp),
                Ui.Button("Create it", Styles.Green).OnClick(() => question.Answer(() => create(wantsNews?.IsOn == true)))));
    }
}
