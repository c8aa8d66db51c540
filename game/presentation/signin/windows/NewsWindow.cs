using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks whether the player wants letters with news.</summary>
internal static class NewsWindow
{
    public static void Ask(SignInScreen screen, string text, Action<bool> answer, Action giveUp)
    {
        var question = new Question(screen, "News by letter", giveUp);
        question.Ask(
            Ui.Saying(text),
            Ui.DialogButtons(
                Ui.Button("No, thanks", Styles.Wood).OnClick(() => question.Answer(() => answer(false))),
                Ui.Button("Yes, please", Styles.Green).OnClick(() => question.Answer(() => answer(true)))));
    }
}
