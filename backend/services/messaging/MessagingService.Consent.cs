/*
 * Registers the consent operations and keeps two stores: choices by player ID, and backoffs by
 * e-mail address. Games ask whether to show a consent prompt, report a backoff, and read or save
 * choices. Reading and saving each exist in two versions, one with a list of apps and one with a
 * map that includes categories; both versions share CreateChoiceResponse and SaveChoices.
 * AddConsentOperations must run before any of the handlers, because it creates the stores.
 */
using System.Text.Json.Nodes;

namespace Backend;

/// <content>Stores whether players want marketing e-mail. Players who have not decided count as opted out.</content>
internal sealed partial class MessagingService
{
    // The values that clients send and receive as "opt_out".
    private const int NotOptedOut = 0;
    /// <summary>
    /// Also the value reported, and the starting value of a new record, for players who have stored
    /// no choice.
    /// </summary>
    private const int OptedOut = 1;

    /// <summary>How long players are not asked for consent after the game has reported a "backoff" for their e-mail address.</summary>
    private static readonly TimeSpan BackoffDuration = TimeSpan.FromDays(30);

    private Records<EmailPreferences> _emailPreferences = null!;
    /// <summary>
    /// Maps an address to the end of its backoff. The value is nullable so that an address without
    /// a record gives null instead of a default time.
    /// </summary>
    private Records<DateTimeOffset?> _backoffs = null!;

    private void AddConsentOperations(BackendState state)
    {
        _emailPreferences = state.Records<EmailPreferences>("email choices");
        _backoffs = state.Records<DateTimeOffset?>("consent backoffs");
        AddAppOperation("POST", "v1/app/{app}/channel/email/consent", GetRequiredConsentPrompts);
        AddAppOperation("POST", "v1/app/{app}/channel/email/consent_v2", GetRequiredConsentPrompts);
        AddAppOperation("POST", "v1/app/{app}/channel/email/address/{address}/backoff", request =>
        {
            // Reporting again replaces the end time, so the 30 days start over. The owner is empty
            // if the request has no session.
            _backoffs.Set(request["address"], State.Now + BackoffDuration, GetSessionUnlessFromApp(request)?.Owner ?? "");
            return CreateResponse();
        });
        // Both versions read the same record. This one sends an array of app_id and opt_out, and
        // optouts_v2 sends an object keyed by app ID that also has the categories.
        AddAppOperation("GET", "v1/app/{app}/channel/email/id/{id}/optouts", request => CreateChoiceResponse(request, static apps =>
            apps.Select(static app => new { app_id = app.Key, opt_out = app.Value.OptOut })));
        AddAppOperation("GET", "v1/app/{app}/channel/email/id/{id}/optouts_v2", request => CreateChoiceResponse(request, static apps =>
            apps.ToDictionary(static app => app.Key, static app => new { opt_out = app.Value.OptOut, categories = app.Value.Categories })));
        AddAppOperation("POST", "v1/app/{app}/channel/email/id/{id}/optouts", request =>
        {
            var body = request.ReadBody<OptOutListRequest>();
            // This version carries no categories, so they are null in the new choice, which
            // replaces the app's whole stored entry.
            var choices = body.Apps.Select(static app => (app.AppId, new AppEmailPreferences(app.OptOut)));
            return SaveChoices(request, body.Global, choices);
        });
        AddAppOperation("POST", "v1/app/{app}/channel/email/id/{id}/optouts_v2", request =>
        {
            var body = request.ReadBody<OptOutMapRequest>();
            var choices = body.Apps.Select(static app => (app.Key, new AppEmailPreferences(app.Value.OptOut, app.Value.Categories)));
            return SaveChoices(request, body.Global, choices);
        });
    }

    private Response GetRequiredConsentPrompts(ServiceRequest request)
    {
        RequireSessionOrApp(request.HttpRequest);
        var address = request.ReadBody<ConsentRequest>().Email;
        // Verification by any player counts, since the request names an address and not a player.
        var isVerified = _emails.All().Any(contact => contact.Email == address && contact.IsVerified);
        // A comparison with null is false, so an address without a record is not in backoff.
        // Neither is one whose end time is exactly now.
        var isInBackoff = _backoffs.Find(address) > State.Now;

        // In this simulation, only players with a German e-mail address must confirm their consent ("double opt-in").
        var requiresDoubleOptIn = address.EndsWith(".de", StringComparison.OrdinalIgnoreCase);
        // A backoff suppresses both prompts. Without one, an unverified address ending in ".de"
        // gets true for both, and a verified one gets true for ask_consent alone.
        return CreateResponse(new
        {
            ask_consent = !isInBackoff,
            ask_double_consent = !isInBackoff && !isVerified && requiresDoubleOptIn,
            reason = isInBackoff ? "backoff" : "no_consent",
        });
    }

    /// <summary>
    /// The callback decides the shape of the app list, which is the sole difference between the two
    /// versions. A player without a record gets the global opt-out and no apps property.
    /// </summary>
    private Response CreateChoiceResponse(ServiceRequest request, Func<Dictionary<string, AppEmailPreferences>, object> describeApps)
    {
        if (_emailPreferences.Find(GetPlayerId(request)) is not { } choice)
        {
            return CreateResponse(new { global = new { opt_out = OptedOut } });
        }

        return CreateResponse(new { global = new { opt_out = choice.Everywhere }, apps = describeApps(choice.Apps) });
    }

    private Response SaveChoices(
        ServiceRequest request, OptOutFlag? globalFlag, IEnumerable<(string App, AppEmailPreferences Choice)> appChoices)
    {
        var playerId = GetPlayerId(request);
        foreach (var (appId, choice) in appChoices)
        {
            // If the global flag is missing, null == 0 is false, so the player's global setting
            // stays as it was.
            SaveChoice(playerId, appId, choice, isGlobalOptIn: globalFlag?.OptOut == NotOptedOut);
        }

        // Read again because SaveChoice stores its own record. It is null if the request named no
        // apps and nothing was stored before, which is answered as opted out with an empty list.
        var savedChoice = _emailPreferences.Find(playerId);
        return CreateResponse(new
        {
            global = new { opt_out = savedChoice?.Everywhere ?? OptedOut },
            apps = savedChoice?.Apps.Select(static app => new { app_id = app.Key, opt_out = app.Value.OptOut }) ?? [],
            qid = request.GetNumber("id"),
        });
    }

    private void SaveChoice(string playerId, string appId, AppEmailPreferences choice, bool isGlobalOptIn)
    {
        // A new player starts opted out globally. Opting in to one app without the global flag
        // therefore stores 0 for that app and leaves Everywhere at 1.
        var choices = _emailPreferences.Find(playerId) ?? new EmailPreferences(OptedOut, []);
        choices.Apps[appId] = choice;
        if (isGlobalOptIn)
        {
            // The copy shares the same Apps dictionary, so the choice entered above is kept.
            choices = choices with { Everywhere = NotOptedOut };
        }

        _emailPreferences.Set(playerId, choices, owner: playerId);
    }

    private sealed record ConsentRequest(string Email, string? PlayerIp = null);

    /// <summary>
    /// Being a record of its own, the flag can be left out of a request: null means no change,
    /// while 0 is an opt-in.
    /// </summary>
    private sealed record OptOutFlag(int OptOut);

    private sealed record AppOptOut(string AppId, int OptOut);

    private sealed record CategoryOptOut(int OptOut, JsonObject? Categories = null);

    private sealed record OptOutListRequest(List<AppOptOut> Apps, OptOutFlag? Global = null);

    /// <summary>
    /// The keys are app IDs, which the list version sends as AppId in each entry.
    /// </summary>
    private sealed record OptOutMapRequest(Dictionary<string, CategoryOptOut> Apps, OptOutFlag? Global = null);
}
