using System.Text.Json;
using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>The network's own question, over the paused game, who gets a request.</summary>
internal sealed class RequestPanel
{
    private readonly SocialRequest _request;
    private readonly SimulatedSession _sender;
    private readonly Action<SocialRequestAnswer> _end;
    private readonly Dialog _dialog;
    private readonly HashSet<string> _chosen = [];
    private SceneObject _room = null!;

    private RequestPanel(SocialRequest request, SimulatedSession sender, Action<SocialRequestAnswer> end)
    {
        (_request, _sender, _end) = (request, sender, end);
        _dialog = new Dialog(request.Title ?? "Ask your friends") { OnCancel = () => end(new SocialRequestAnswer(IsCancelled: true)) };
    }

    public static void Open(SocialRequest request, SimulatedSession sender, Action<SocialRequestAnswer> onEnd) =>
        Overlay.Show(overlay => new RequestPanel(request, sender, answer => overlay.Close(() => onEnd(answer))).Build());

    private UiBuilder Build()
    {
        var window = _dialog.Build(
            Ui.Badge("Practice network: no real account"),
            Ui.Text(_request.Message ?? "", Styles.Body).Wrap(760),
            Ui.Column(gap: 12).FillWidth().StoreIn(out _room).Children(Ui.WaitingAnimation()),
            Ui.DialogButtons(Ui.Button("Send", Styles.Green).OnClick(() => Guard.FireAndForget(Send()))));
        Guard.FireAndForget(ShowFriends());
        return window;
    }

    private async Task ShowFriends()
    {
        var people = await SimulatedPeople.List() ?? [];
        if (_dialog.IsOpen)
        {
            _room.ReplaceChildren([.. people.Where(MayGetIt).Select(Choice)]);
        }
    }

    private bool MayGetIt(SimulatedPerson person) => _request.To is { Count: > 0 } given
        ? given.Contains(person.Id)
        : person.Id != _sender.Profile.UserId && _request.Excluded?.Contains(person.Id) != true;

    /// <summary>Whom the program has named gets it, if the player wants to send it at all.</summary>
    private UiBuilder Choice(SimulatedPerson person)
    {
        if (_request.To is { Count: > 0 })
        {
            _chosen.Add(person.Id);
            return SimulatedNetworkCards.Of(person);
        }

        var part = Ui.Switch(person.Name, out var choice);
        choice.Changed += isChosen =>
        {
            if (!isChosen)
            {
                _chosen.Remove(person.Id);
            }
            else if (_request.Most is { } most && _chosen.Count >= most)
            {
                choice.IsOn = false;
            }
            else
            {
                _chosen.Add(person.Id);
            }
        };
        return part;
    }

    private async Task Send()
    {
        if (_chosen.Count == 0)
        {
            return;
        }

        var form = new Dictionary<string, string>
        {
            ["to"] = string.Join(',', _chosen),
            ["message"] = _request.Message ?? "",
            ["data"] = _request.Data ?? "",
        };

        // Another tap on the button sends nothing more.
        _chosen.Clear();
        _room.ReplaceChildren(Ui.WaitingAnimation());
        var answer = await SimulatedPeople.Ask(HttpMethod.Post, "me/apprequests", form, _sender.Token?.Text ?? _sender.Proof?.Text);
        _dialog.Close(() => _end(answer.Error == null ? Read(answer.Raw) : new SocialRequestAnswer(Error: answer.Error)));
    }

    private static SocialRequestAnswer Read(string? raw)
    {
        try
        {
            return new SocialRequestAnswer(To: JsonSerializer.Deserialize<Sent>(raw ?? "", JsonSerializerOptions.Web)?.To);
        }
        catch (JsonException)
        {
            return new SocialRequestAnswer(Error: SimulatedPeople.Silence);
        }
    }

    private sealed record Sent(string[]? To);
}
