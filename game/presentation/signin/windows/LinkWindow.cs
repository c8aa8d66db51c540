using Nexo;
using Outside;

namespace Vrelworks.Orchado;

/// <summary>Informs the player that an e-mail with a confirmation link was sent, which they can open at any time.</summary>
internal static class LinkWindow
{
    public static void Tell(SignInScreen screen, string address, Action end)
    {
        var question = new Question(screen, "Check your letters", end);
        question.Ask(
            Ui.LoginName(address),
            Ui.Saying("We have sent you a letter. Open the link in it, and we will know that this address is yours."),
            Ui.Answers(
                Ui.Button("Letter box", Looks.Wood).OnClick(() => Surroundings.Mailbox.Open(address)),
                Ui.Button("All right", Looks.Green).OnClick(question.GiveUp)));
    }
}
