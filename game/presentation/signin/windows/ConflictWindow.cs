using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the player choose between their current account and another one that already uses the same login.</summary>
internal static class ConflictWindow
{
    /// <param name="login">The e-mail address or name that the player signs in with.</param>
    public static void Show(SignInScreen screen, string login, string currentPlayerId, string otherPlayerId, Action onKeep, Action onSwitch)
    {
        var dialog = new SignInDialog(screen, "Two accounts", onKeep);
        dialog.Show(
            Ui.LoginName(login),
            Ui.Paragraph("This login already belongs to another account. Which account do you want to play with?"),
            Ui.Box("accounts").FillWidth().Grid(2, 500, 26).Children(
                BuildAccountCard("Your account", "crops/tomato-6", currentPlayerId, "Keep it", Styles.Wood, dialog.Cancel),
                BuildAccountCard("Other account", "crops/pumpkin-6", otherPlayerId, "Switch", Styles.Green, Switch)));

        void Switch() => dialog.Complete(onSwitch);
    }

    private static UiBuilder BuildAccountCard(
        string name, string sprite, string playerId, string buttonText, BoxStyle buttonStyle, Action onClick) =>
        Ui.Box(name, Styles.Card).Column(gap: 18).Children(
            Ui.Text(name, Styles.Headline with { Size = 44 }),
            Ui.Image(sprite).Size(190, 190),
            Ui.Text($"Player {playerId}", Styles.Small).MaxWidth(340).ShrinkToFit(),
            Ui.Button(buttonText, buttonStyle).OnClick(onClick));
}
