using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Prompts for an e-mail address.</summary>
internal static class AddressWindow
{
    private const int MaxAddressLength = 254;

    /// <param name="initialAddress">The initial text of the field.</param>
    /// <param name="submit">Returns null if the address was accepted, otherwise the reason for the rejection.</param>
    public static void Show(
        SignInScreen screen, string title, string text, string initialAddress, Func<string, Task<string?>> submit, Action onCancel)
    {
        var dialog = new SignInDialog(screen, title, onCancel);
        TextField addressField = null!;
        dialog.Show(
            Ui.Paragraph(text),
            Ui.Field("name@example.com", out addressField).FillWidth(),
            dialog.BuildMessageLabel(),
            Ui.DialogButtons(
                Ui.Button("Not now", Styles.Wood).OnClick(dialog.Cancel),
                Ui.Button("Continue", Styles.Green).OnClick(Submit)));
        addressField.MaxLength = MaxAddressLength;
        addressField.Text = initialAddress;

        void Submit() => SafeInvoker.FireAndForget(dialog.Submit(() => submit(addressField.Text.Trim())));
    }
}
