using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the player choose between his account and another one that has his login.</summary>
internal static class ConflictWindow
{
    /// <param name="login">The login as the player knows it.</param>
    public static void Ask(SignInScreen screen, string login, string present, string other, Action keep, Action take)
    {
        var question = new Question(screen, "Two accounts", keep);
        question.Ask(
            Ui.LoginName(login),
            Ui.Saying("This login has another account already. With which one do you want to play?"),
            Ui.Box("accounts").FillWidth().Grid(2, 500, 26).Children(
                Card("This one", "crops/tomato-6", present, "Keep it", Styles.Wood, question.GiveUp),
                Card("The other", "crops/pumpkin-6", other, "Take it", Styles.Green, () => question.Answer(take))));
    }

    private static UiBuilder Card(string name, string picture, string player, string caption, BoxStyle look, Action choose) =>
        Ui.Box(name, Styles.Card).Column(gap: 18).Children(
            Ui.Text(name, Styles.Headline),
            Ui.Image(picture).Size(190, 190),
            Ui.Text($"Player {player}", Styles.Small).MaxWidth(340).ShrinkToFit(),
            Ui.Button(caption, look).OnClick(choose));
}
