using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Whether players want marketing e-mail. Nobody gets any who has not agreed.</summary>
internal sealed partial class MessagingService
{
    private static readonly TimeSpan Backoff = TimeSpan.FromDays(30);

    private Records<EmailChoice> _choices = null!;
    private Records<DateTimeOffset?> _backoffs = null!;

    private void AddConsent(World world)
    {
        _choices = world.Records<EmailChoice>("email choices");
        _backoffs = world.Records<DateTimeOffset?>("consent backoffs");
        OnApp("POST", "v1/app/{app}/channel/email/consent", AskForConsent);
        OnApp("POST", "v1/app/{app}/channel/email/consent_v2", AskForConsent);
        OnApp("POST", "v1/app/{app}/channel/email/address/{address}/backoff", call =>
        {
            _backoffs.Set(call["address"], World.Now + Backoff, SessionOrApp(call)?.Owner ?? "");
            return Done();
        });
        OnApp("GET", "v1/app/{app}/channel/email/id/{id}/optouts", call => ReadChoice(call, static apps =>
            apps.Select(static app => new { app_id = app.Key, opt_out = app.Value.OptOut })));
        OnApp("GET", "v1/app/{app}/channel/email/id/{id}/optouts_v2", call => ReadChoice(call, static apps =>
            apps.ToDictionary(static app => app.Key, static app => new { opt_out = app.Value.OptOut, categories = app.Value.Categories })));
        OnApp("POST", "v1/app/{app}/channel/email/id/{id}/optouts", call =>
        {
            var wish = call.Read<ListWish>();
            return Keep(call, wish.Global, wish.Apps.Select(static app => (app.AppId, new AppChoice(app.OptOut))));
        });
        OnApp("POST", "v1/app/{app}/channel/email/id/{id}/optouts_v2", call =>
        {
            var wish = call.Read<MapWish>();
            return Keep(call, wish.Global, wish.Apps.Select(static app => (app.Key, new AppChoice(app.Value.OptOut, app.Value.Categories))));
        });
    }

    private Answer AskForConsent(Call call)
    {
        SessionOrApp(call);
        var address = call.Read<ConsentQuestion>().Email;
        var owners = _emails.All().Any(contact => contact.Email == address && contact.IsVerified);
        var isLeftAlone = _backoffs.Find(address) > World.Now;
        return Done(new
        {
            ask_consent = !isLeftAlone,
            ask_double_consent = !isLeftAlone && !owners && address.EndsWith(".de", StringComparison.OrdinalIgnoreCase),
            reason = isLeftAlone ? "backoff" : "no_consent",
        });
    }

    private Answer ReadChoice(Call call, Func<Dictionary<string, AppChoice>, object> read) =>
        _choices.Find(PlayerOf(call)) is { } choice
            ? Done(new { global = new { opt_out = choice.Everywhere }, apps = read(choice.Apps) })
            : Done(new { global = new { opt_out = 1 } });

    private Answer Keep(Call call, Flag? everywhere, IEnumerable<(string App, AppChoice Choice)> apps)
    {
        var owner = PlayerOf(call);
        foreach (var (app, choice) in apps)
        {
            Choose(owner, app, choice, everywhere?.OptOut == 0);
        }

        var kept = _choices.Find(owner);
        return Done(new
        {
            global = new { opt_out = kept?.Everywhere ?? 1 },
            apps = kept?.Apps.Select(static app => new { app_id = app.Key, opt_out = app.Value.OptOut }) ?? [],
            qid = call.Number("id"),
        });
    }

    private void Choose(string owner, string app, AppChoice choice, bool isWelcomeEverywhere)
    {
        var known = _choices.Find(owner) ?? new EmailChoice(1, []);
        known.Apps[app] = choice;
        _choices.Set(owner, known with { Everywhere = isWelcomeEverywhere ? 0 : known.Everywhere }, owner);
    }

    private sealed record ConsentQuestion(string Email, string? PlayerIp = null);

    private sealed record Flag(int OptOut);

    private sealed record AppFlag(string AppId, int OptOut);

    private sealed record CategoryFlag(int OptOut, JsonObject? Categories = null);

    private sealed record ListWish(List<AppFlag> Apps, Flag? Global = null);

    private sealed record MapWish(Dictionary<string, CategoryFlag> Apps, Flag? Global = null);
}
