using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether to create a new account.</summary>
internal static class NewAccountWindow
{
    /// <param name="asksAboutNews">Whether the player can also subscribe to e-mails with news.</param>
    /// <param name="create">Called with whether the player has subscribed. False if they were not asked.</param>
    public static void Ask(SignInScreen screen, string address, bool asksAboutNews, Action<bool> create, Action giveUp)
    {
        var question = new Question(screen, "New account", giveUp);
        Toggle? wantsNews = null;
        question.Ask(
            Ui.Saying("There is no account with this e-mail address yet:"),
            Ui.LoginName(address),
            Ui.Saying("Do you want to create one?"),
            asksAboutNews ? Ui.Switch("Send me e-mails with news and offers", out wantsNews) : null,
            Ui.Answers(
                Ui.Button("No, thanks", Styles.Wood).OnClick(question.GiveUp),
                Ui.Button("Create it", Styles.Green).OnClick(() => question.Answer(Create))));

        void Create() => create(wantsNews?.IsOn == true);
    }
}
