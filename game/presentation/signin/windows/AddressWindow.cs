using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Asks for an e-mail address.</summary>
internal static class AddressWindow
{
    private const int LongestAddress = 254;

    /// <param name="known">Stands in the field at first.</param>
    /// <param name="submit">Ends with the reason why the address will not do, or with none.</param>
    public static void Ask(SignInScreen screen, string title, string text, string known, Func<string, Task<string?>> submit, Action giveUp)
    {
        var question = new Question(screen, title, giveUp);
        TextField address = null!;
        question.Ask(
            Ui.Saying(text),
            Ui.Field("name@example.com", out address).FillWidth(),
            question.Message,
            Ui.DialogButtons(
                Ui.Button("Not now", Styles.Wood).OnClick(question.GiveUp),
                Ui.Button("Go on", Styles.Green).OnClick(() => Guard.FireAndForget(question.Submit(() => submit(address.Text.Trim()))))));
        (address.MaxLength, address.Text) = (LongestAddress, known);
    }
}
