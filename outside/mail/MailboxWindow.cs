/*
 * Fetches e-mails from a simulated server and lists them as cards in a dialog. Show opens the
 * dialog and stores its content column in _content, so it must run before Load or OpenLink, which
 * both replace that column. Each of them first displays a waiting animation, then awaits the
 * server and passes the result to SetContent. The buttons start Load or OpenLink again, so the
 * player moves between the list and a linked page inside one dialog.
 */
using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Mail;

/// <summary>Shows the e-mails of the simulated mailbox over the running game.</summary>
internal sealed class MailboxWindow(string? address, Action<string>? onCode)
{
    private const string MailboxUrl = "https://letters.example/";
    private const float MaximumHeight = 900;
    private static readonly BoxStyle EmailStyle = Styles.Card with { Padding = new Insets(40, 34, 40, 38) };

    private readonly Dialog _dialog = new("E-mails") { OnCancel = static () => { } };
    private SceneObject _content = null!;

    public void Show()
    {
        _dialog.Show(
            Ui.Badge("Simulated mailbox: no real e-mails"),
            Ui.Column(gap: 26).FillWidth().StoreIn(out _content));
        SafeInvoker.FireAndForget(Load());
    }

    private async Task Load()
    {
        _content.ReplaceChildren(Ui.WaitingAnimation());
        var url = address == null ? MailboxUrl : $"{MailboxUrl}?to={Uri.EscapeDataString(address)}";
        var emails = await SimulatedServerClient.Send<Email[]>(HttpMethod.Get, url);
        if (emails is { Length: > 0 })
        {
            SetContent(Ui.Scroll("letters").FillWidth().FitHeight(MaximumHeight).Column(gap: 20).With<ListEdgeFade>().Children(
                [.. emails.Select(CreateCard)]));
            return;
        }

        // Null counts as a failed request, an empty array as a mailbox without e-mails.
        var message = emails == null ? "The mailbox cannot be opened." : "There are no e-mails yet.";
        SetContent(
            Ui.Text(message, Styles.Body).Wrap(760),
            Ui.DialogButtons(Ui.Button("Refresh", Styles.Green).OnClick(() => SafeInvoker.FireAndForget(Load()))));
    }

    /// <summary>
    /// The recipient is displayed only if the window was opened without an address, as the list is
    /// then not limited to one recipient. Parts that an e-mail lacks become null entries.
    /// </summary>
    private SceneObject? CreateCard(Email email) => Ui.Box("letter", EmailStyle).FillWidth().Column(gap: 14).Children(
        Ui.Text(email.Subject, Styles.Headline with { Size = 44 }).Wrap(680).With<Label>(DisableMarkup),
        address == null ? Ui.Text(email.To, Styles.Small).Wrap(680).With<Label>(DisableMarkup) : null,
        Ui.Text(email.Text, Styles.Small).Wrap(680).With<Label>(DisableMarkup)
            .With<Label>(static label => label.Alignment = TextAlignment.Left),
        email.AuthCode is { } code ? CreateCodeRow(code) : null,
        email.Link is { } link ? Ui.Button("Open the link", Styles.Green).OnClick(() => SafeInvoker.FireAndForget(OpenLink(link))) : null);

    /// <summary>
    /// Without onCode, the code can only be read. Otherwise the button closes the dialog and hands
    /// over the code in the callback of Close.
    /// </summary>
    private UiBuilder CreateCodeRow(string code) => Ui.Row(gap: 40).Children(
        Ui.Text(code, Styles.Number with { Size = 66 }).With<Label>(DisableMarkup),
        onCode == null ? null : Ui.Button("Use it", Styles.Green).OnClick(() => _dialog.Close(() => onCode(code))));

    private async Task OpenLink(string link)
    {
        _content.ReplaceChildren(Ui.WaitingAnimation());
        var page = await SimulatedServerClient.FetchText(link);
        SetContent(
            Ui.Text(page ?? "The page cannot be opened.", Styles.Body).Wrap(760).With<Label>(DisableMarkup),
            Ui.DialogButtons(Ui.Button("Back to the e-mails", Styles.Green).OnClick(() => SafeInvoker.FireAndForget(Load()))));
    }

    /// <summary>
    /// The player may close the dialog while a request is pending; its result is then dropped.
    /// </summary>
    private void SetContent(params ReadOnlySpan<SceneObject?> parts)
    {
        if (_dialog.IsOpen)
        {
            _content.ReplaceChildren(parts);
        }
    }

    private static void DisableMarkup(Label label) => label.IsPlainText = true;

    private sealed record Email(string To, string Subject, string Text, string? AuthCode, string? Link);
}
