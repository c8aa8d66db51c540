using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the player choose between their current account and another one that already uses the same login.</summary>
internal static class ConflictWindow
{
    /// <param name="login">The e-mail address or name with which the player signs in.</param>
    public static void Ask(SignInScreen screen, string login, string present, string other, Action keep, Action take)
    {
        var question = new Question(screen, "Two accounts", keep);
        question.Ask(
            Ui.LoginName(login),
            Ui.Saying("This login already belongs to another account. Which account do you want to play with?"),
            Ui.Box("accounts").Wide().Grid(2, 500, 26).Children(
                Card("Your account", "crops/tomato-6", present, "Keep it", Styles.Wood, question.GiveUp),
                Card("Other account", "crops/pumpkin-6", other, "Switch", Styles.Green, () => question.Answer(take))));
    }

    private static UiBuilder Card(string name, string picture, string player, string caption, BoxStyle look, Action choose) =>
        Ui.Box(name, Styles.Card).Column(gap: 18).Children(
            Ui.Text(name, Styles.Headline),
            Ui.Image(picture).Size(190, 190),
            Ui.Text($"Player {player}", Styles.Small).AtMost(340).Shrinks(),
            Ui.Button(caption, look).OnClick(choose));
}
