/*
 * Lets the signed-in player send a request to other people and reports the outcome to the caller.
 * ShowFriends fills the list through CanReceive and CreateEntry, which also maintain the set of
 * selected IDs that Send reads. A failed load offers a retry inside the panel, whereas a failed
 * send closes it and passes the error on. Cancelling reports a cancelled result.
 */
using System.Text.Json;
using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>The network's own panel over the paused game, in which the player chooses who receives a request.</summary>
internal sealed class SocialRequestPanel
{
    private readonly SocialRequest _request;
    private readonly SimulatedSession _sender;
    private readonly Action<SocialRequestResult> _onFinished;
    private readonly Dialog _dialog;
    /// <summary>
    /// Holds the recipients for Send. It is filled by the switches or, if the program has chosen
    /// the recipients, while their rows are created. Being a set, it stays correct if an ID is
    /// added twice.
    /// </summary>
    private readonly HashSet<string> _selectedIds = [];
    private SceneObject _content = null!;

    private SocialRequestPanel(SocialRequest request, SimulatedSession sender, Action<SocialRequestResult> onFinished)
    {
        _request = request;
        _sender = sender;
        _onFinished = onFinished;
        _dialog = new Dialog(request.Title ?? "Ask your friends")
        {
            OnCancel = () => onFinished(new SocialRequestResult(IsCancelled: true)),
        };
    }

    public static void Open(SocialRequest request, SimulatedSession sender, Action<SocialRequestResult> onFinished) =>
        Overlay.Show(overlay => new SocialRequestPanel(request, sender, result => overlay.Close(() => onFinished(result))).Build());

    private UiBuilder Build()
    {
        var window = _dialog.Build(
            Ui.Badge("Simulated network: no real account"),
            Ui.Text(_request.Message ?? "", Styles.Body).Wrap(760),
            Ui.Column(gap: 12).FillWidth().StoreIn(out _content).Children(Ui.WaitingAnimation()),
            Ui.DialogButtons(Ui.Button("Send", Styles.Green).OnClick(() => SafeInvoker.FireAndForget(Send()))));
        SafeInvoker.FireAndForget(ShowFriends());
        return window;
    }

    private async Task ShowFriends()
    {
        var people = await SimulatedNetworkClient.GetPeople();
        // The player may have closed the panel during the request, so the content is left alone.
        if (!_dialog.IsOpen)
        {
            return;
        }

        if (people == null)
        {
            _content.ReplaceChildren(
                Ui.Text(SimulatedNetworkClient.NoResponseMessage, Styles.Body).Wrap(760),
                Ui.DialogButtons(Ui.Button("Try again", Styles.Green).OnClick(Retry)));
            return;
        }

        _content.ReplaceChildren([.. people.Where(CanReceive).Select(CreateEntry)]);

        void Retry()
        {
            _content.ReplaceChildren(Ui.WaitingAnimation());
            SafeInvoker.FireAndForget(ShowFriends());
        }
    }

    private bool CanReceive(SimulatedPerson person)
    {
        // A list of recipients from the program takes precedence: ExcludedIds and the check for
        // the sender apply only without one. An empty list counts as none.
        if (_request.To is { Count: > 0 } recipients)
        {
            return recipients.Contains(person.Id);
        }

        // The comparison with true makes a missing exclusion list exclude nobody.
        return person.Id != _sender.Profile.UserId && _request.ExcludedIds?.Contains(person.Id) != true;
    }

    /// <summary>
    /// Creates the row of a person in the list of possible recipients. If the program has already chosen the recipients, the player cannot
    /// change the selection.
    /// </summary>
    private UiBuilder CreateEntry(SimulatedPerson person)
    {
        if (_request.To is { Count: > 0 })
        {
            // In this case, the list contains only the chosen recipients.
            _selectedIds.Add(person.Id);
            return PersonCards.Create(person);
        }

        var entry = Ui.Switch(person.Name, out var selectionSwitch);
        selectionSwitch.Changed += isChosen =>
        {
            if (!isChosen)
            {
                _selectedIds.Remove(person.Id);
                return;
            }

            // Counted before this person is added. With a maximum of 2, the third switch finds 2
            // >= 2 and is turned off again.
            var hasMaximumRecipients = _selectedIds.Count >= _request.MaximumRecipients;
            if (hasMaximumRecipients)
            {
                // The ID was not added, so if this raises Changed again, the removal above finds
                // nothing to remove.
                selectionSwitch.IsOn = false;
            }
            else
            {
                _selectedIds.Add(person.Id);
            }
        };
        return entry;
    }

    private async Task Send()
    {
        // This is also the case while the list is still loading, so the button does nothing until
        // there is a recipient.
        if (_selectedIds.Count == 0)
        {
            return;
        }

        // Must be built before the selection is cleared below, because it takes the recipients
        // from there.
        var form = new Dictionary<string, string>
        {
            ["to"] = string.Join(',', _selectedIds),
            ["message"] = _request.Message ?? "",
            ["data"] = _request.Data ?? "",
        };

        // A second tap on the button must not send the request again.
        _selectedIds.Clear();
        _content.ReplaceChildren(Ui.WaitingAnimation());
        // After a limited login the session has no access token, so the identity token is sent
        // instead.
        var token = _sender.Token?.Text ?? _sender.Proof?.Text;
        var response = await SimulatedNetworkClient.CallApi(HttpMethod.Post, "me/apprequests", form, token);
        var result = response.Error == null ? ParseResult(response.Raw) : new SocialRequestResult(Error: response.Error);
        _dialog.Close(() => _onFinished(result));
    }

    /// <summary>
    /// Text that is not valid JSON becomes an error result, so the caller still gets an answer.
    /// Valid JSON without recipients gives a result in which both To and Error are null.
    /// </summary>
    private static SocialRequestResult ParseResult(string? raw)
    {
        try
        {
            // The web options ignore the case of property names, so "to" in the answer fills To.
            return new SocialRequestResult(To: JsonSerializer.Deserialize<RequestResponse>(raw ?? "", JsonSerializerOptions.Web)?.To);
        }
        catch (JsonException)
        {
            return new SocialRequestResult(Error: SimulatedNetworkClient.NoResponseMessage);
        }
    }

    private sealed record RequestResponse(string[]? To);
}
