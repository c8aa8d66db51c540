using Nexo;
using Outside;

namespace Vrelworks.Orchado;

/// <summary>Tells that a letter with a link was sent, which the player opens when he likes.</summary>
internal static class LinkWindow
{
    public static void Tell(SignInScreen screen, string address, Action end)
    {
        var question = new Question(screen, "Check your letters", end);
        question.Ask(
            Ui.LoginName(address),
            Ui.Saying("We have sent you a letter. Open the link in it, and we will know that this address is yours."),
            Ui.DialogButtons(
                Ui.Button("Letter box", Styles.Wood).OnClick(() => PlatformServices.Mailbox.Open(address)),
                Ui.Button("All right", Styles.Green).OnClick(question.GiveUp)));
    }
}
