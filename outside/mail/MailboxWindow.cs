using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Mail;

/// <summary>Shows the letters that the servers have "sent", over the running game.</summary>
internal sealed class MailboxWindow(string? address, Action<string>? onCode)
{
    private const string Letters = "https://letters.example/";
    private const float Highest = 900;
    private static readonly BoxStyle Paper = Styles.Card with { Padding = new Insets(40, 34, 40, 38) };

    private readonly Dialog _dialog = new("Letters") { OnCancel = static () => { } };
    private SceneObject _room = null!;

    public void Show()
    {
        _dialog.Show(
            Ui.Badge("Practice letter box: no real e-mail"),
            Ui.Column(gap: 26).FillWidth().StoreIn(out _room));
        Guard.FireAndForget(Load());
    }

    private async Task Load()
    {
        _room.ReplaceChildren(Ui.WaitingAnimation());
        var letters = await SimulationClient.Ask<Email[]>(HttpMethod.Get, address == null ? Letters : $"{Letters}?to={Uri.EscapeDataString(address)}");
        if (letters is { Length: > 0 })
        {
            Refill(Ui.Scroll("letters").FillWidth().FitHeight(Highest).Column(gap: 20).With<ListEdgeFade>().Children([.. letters.Select(Card)]));
        }
        else
        {
            Refill(
                Ui.Text(letters == null ? "The letter box does not open." : "There are no letters yet.", Styles.Body).Wrap(760),
                Ui.DialogButtons(Ui.Button("Look again", Styles.Green).OnClick(() => Guard.FireAndForget(Load()))));
        }
    }

    private SceneObject? Card(Email letter) => Ui.Box("letter", Paper).FillWidth().Column(gap: 14).Children(
        Ui.Text(letter.Subject, Styles.Headline with { Size = 44 }).Wrap(680).With<Label>(AsWritten),
        address == null ? Ui.Text(letter.To, Styles.Small).Wrap(680).With<Label>(AsWritten) : null,
        Ui.Text(letter.Text, Styles.Small).Wrap(680).With<Label>(AsWritten).With<Label>(static text => text.Alignment = TextAlignment.Left),
        letter.AuthCode is { } code ? Code(code) : null,
        letter.Link is { } link ? Ui.Button("Open the link", Styles.Green).OnClick(() => Guard.FireAndForget(Follow(link))) : null);

    private UiBuilder Code(string code) => Ui.Row(gap: 40).Children(
        Ui.Text(code, Styles.Number with { Size = 66 }).With<Label>(AsWritten),
        onCode == null ? null : Ui.Button("Use it", Styles.Green).OnClick(() => _dialog.Close(() => onCode(code))));

    private async Task Follow(string link)
    {
        _room.ReplaceChildren(Ui.WaitingAnimation());
        var page = await SimulationClient.Read(link);
        Refill(
            Ui.Text(page ?? "The page does not open.", Styles.Body).Wrap(760).With<Label>(AsWritten),
            Ui.DialogButtons(Ui.Button("Back to the letters", Styles.Green).OnClick(() => Guard.FireAndForget(Load()))));
    }

    private void Refill(params ReadOnlySpan<SceneObject?> parts)
    {
        if (_dialog.IsOpen)
        {
            _room.ReplaceChildren(parts);
        }
    }

    private static void AsWritten(Label label) => label.IsPlainText = true;

    private sealed record Email(string To, string Subject, string Text, string? AuthCode, string? Link);
}
