/*
 * Loads e-mails from the practice server and shows them in a dialog. Show builds the dialog with
 * an empty area, _room, which Load and Follow then fill with a waiting sign and afterwards with
 * the e-mails, a message or a page. Neither is awaited by its caller, so an answer can arrive
 * after the player has closed the dialog.
 */
using Kit;
using Nexo;
using Outside.Practice;

namespace Outside.Mail;

/// <summary>Shows the e-mails of the simulated mailbox over the running game.</summary>
internal sealed class LetterWindow(string? address, Action<string>? onCode)
{
    private const string Letters = "https://letters.example/";
    private const float Highest = 900;
    private static readonly BoxLook Paper = Looks.Card with { Padding = new Insets(40, 34, 40, 38) };

    private readonly Dialog _dialog = new("Letters") { Refused = static () => { } };
    /// <summary>
    /// Set by Show while it builds the dialog, so Load must not run before that.
    /// </summary>
    private SceneObject _room = null!;

    public void Show()
    {
        _dialog.Show(
            Ui.Badge("Practice letter box: no real e-mail"),
            Ui.Column(gap: 26).Wide().Out(out _room));
        Guard.FireAndForget(Load());
    }

    private async Task Load()
    {
        _room.Refill(Ui.Wait());
        // Escaping keeps special characters in the address intact: a plus sign becomes %2B, which
        // a server cannot mistake for a space.
        var url = address == null ? Letters : $"{Letters}?to={Uri.EscapeDataString(address)}";
        var letters = await PracticeServer.Ask<Letter[]>(HttpMethod.Get, url);
        if (letters is { Length: > 0 })
        {
            Refill(Ui.Scroll("letters").Wide().GrowTo(Highest).Column(gap: 20).With<ListEdges>().Children([.. letters.Select(Card)]));
            return;
        }

        // Null means that the request failed, whereas an empty array is a valid answer without
        // e-mails.
        var message = letters == null ? "The mailbox cannot be opened." : "There are no e-mails yet.";
        Refill(
            Ui.Text(message, Looks.Body).Wrap(760),
            Ui.Answers(Ui.Button("Look again", Looks.Green).OnClick(() => Guard.FireAndForget(Load()))));
    }

    /// <summary>
    /// Parts that do not apply are null. The recipient is shown only if the window was opened for
    /// all addresses, since otherwise it is known.
    /// </summary>
    private SceneObject? Card(Letter letter) => Ui.Box("letter", Paper).Wide().Column(gap: 14).Children(
        Ui.Text(letter.Subject, Looks.Headline with { Size = 44 }).Wrap(680).With<Label>(AsWritten),
        address == null ? Ui.Text(letter.To, Looks.Small).Wrap(680).With<Label>(AsWritten) : null,
        Ui.Text(letter.Text, Looks.Small).Wrap(680).With<Label>(AsWritten).With<Label>(static text => text.Alignment = TextAlignment.Left),
        letter.AuthCode is { } code ? Code(code) : null,
        letter.Link is { } link ? Ui.Button("Open the link", Looks.Green).OnClick(() => Guard.FireAndForget(Follow(link))) : null);

    /// <summary>
    /// The code is handed over through the dialog's Close, and without a receiver it is shown with
    /// no button.
    /// </summary>
    private UiPart Code(string code) => Ui.Row(gap: 40).Children(
        Ui.Text(code, Looks.Number with { Size = 66 }).With<Label>(AsWritten),
        onCode == null ? null : Ui.Button("Use it", Looks.Green).OnClick(() => _dialog.Close(() => onCode(code))));

    private async Task Follow(string link)
    {
        _room.Refill(Ui.Wait());
        var page = await PracticeServer.Read(link);
        Refill(
            Ui.Text(page ?? "The page does not open.", Looks.Body).Wrap(760).With<Label>(AsWritten),
            Ui.Answers(Ui.Button("Back to the letters", Looks.Green).OnClick(() => Guard.FireAndForget(Load()))));
    }

    /// <summary>
    /// Drops content that arrives after the dialog was closed.
    /// </summary>
    private void Refill(params ReadOnlySpan<SceneObject?> parts)
    {
        if (_dialog.IsOpen)
        {
            _room.Refill(parts);
        }
    }

    /// <summary>
    /// Used for each label whose text comes from the server.
    /// </summary>
    private static void AsWritten(Label label) => label.IsPlain = true;

    private sealed record Letter(string To, string Subject, string Text, string? AuthCode, string? Link);
}
