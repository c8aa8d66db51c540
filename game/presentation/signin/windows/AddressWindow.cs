using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Prompts for an e-mail address.</summary>
internal static class AddressWindow
{
    private const int LongestAddress = 254;

    /// <param name="known">The initial text of the field.</param>
    /// <param name="submit">Returns null if the address was accepted, otherwise the reason for the rejection.</param>
    public static void Ask(SignInScreen screen, string title, string text, string known, Func<string, Task<string?>> submit, Action giveUp)
    {
        var question = new Question(screen, title, giveUp);
        TextField address = null!;
        question.Ask(
            Ui.Saying(text),
            Ui.Field("name@example.com", out address).Wide(),
            question.Message,
            Ui.Answers(
                Ui.Button("Not now", Styles.Wood).OnClick(question.GiveUp),
                Ui.Button("Continue", Styles.Green).OnClick(Submit)));
        address.Longest = LongestAddress;
        address.Text = known;

        void Submit() => Guard.FireAndForget(question.Submit(() => submit(address.Text.Trim())));
    }
}
