using System.Globalization;
using System.Text;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Backend;

/// <summary>
/// Keeps what players decide about terms, consent and age. Shows them all that this world knows about them, and forgets it when they want that.
/// When the terms have changed is the record "terms/changed", in seconds since 1970.
/// </summary>
internal sealed partial class PolicyService : StudioService
{
    private const string People = "policies";
    private const string Codes = "policy codes";
    private const string Sale = "r";
    private const int MostErrors = 5;
    private const int MostOfAKind = 20;
    private static readonly TimeSpan CodeLifetime = TimeSpan.FromMinutes(15);

    /// <summary>What is of no use to a reader, or opens something.</summary>
    private static readonly string[] Unreadable = ["letters", Codes, "email codes", "sessions", "installations", "handshakes", WebStoreVisitors.Visits];

    /// <summary>Of what he has paid for nothing is left out, however much it is.</summary>
    private static readonly string[] Payments = ["card payments", "web store orders"];

    /// <summary>Events have short names on their way.</summary>
    private static readonly Dictionary<string, string> Meanings = new()
    {
        ["t"] = "time", ["u"] = "player", ["a"] = "app", ["e"] = "kind", ["i"] = "session", ["st"] = "seconds played", ["ev"] = "event", ["o"] = "order",
    };

    private readonly Records<Person> _people;
    private readonly Records<Code> _codes;
    private readonly Records<JsonValue> _terms;
    private readonly Records<JsonObject> _experiments;
    private readonly StudioPlayers _players;
    private readonly LetterBox _letters;

    public PolicyService(World world)
        : base(world)
    {
        _people = world.Records<Person>(People);
        _codes = world.Records<Code>(Codes);
        _terms = world.Records<JsonValue>("terms");
        _experiments = world.Records<JsonObject>("experiments");
        _players = new StudioPlayers(world);
        _letters = new LetterBox(world);
        On("POST", "legal/amended", _ => Answer.Json(new { status = "ok", responseTimestamp = Timestamp, version = $"{_terms.Find("changed")}" }));
        OnDecision("accept", static (person, _, now) => person with { PolicyAcceptedTime = now });
        OnDecision("consent/accept", (person, _, _) => TakeConsent(person, true));
        OnDecision("consent/deny", (person, _, _) => TakeConsent(person, false));
        OnDecision("ccpa/accept", static (person, _, _) => person with { MayBeSold = true });
        OnDecision("ccpa/deny", static (person, _, _) => person with { MayBeSold = false });
        OnDecision("age-gate-data", static (person, wish, _) => person with { Age = wish.AgeInput, AgeTime = wish.AgeCollectedTime });
        On("POST", "get-user-data", call => Tell(Read(call)));
        On("POST", "personal-data/show", SendCode);
        On("POST", "personal-data/verify-email", SendData);
        On("POST", "personal-data/delete", Forget);
    }

    private void OnDecision(string path, Func<Person, Wish, string, Person> decide) => On("POST", path, call =>
    {
        var wish = Read(call);
        _people.Set(wish.UserId, decide(Known(wish), wish, World.Now.UtcDateTime.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture)), wish.UserId);
        return Done();
    });

    /// <summary>Who was to be asked once more has now answered, and is left in peace.</summary>
    private Person TakeConsent(Person person, bool isGiven)
    {
        const string Platform = "cmp_ad_consent";
        if (_experiments.Find(Platform) is { } experiment && experiment["variants"] is JsonArray variants)
        {
            foreach (var variables in variants.Select(static variant => variant?["variables"]).OfType<JsonObject>().Where(static variables => variables.ContainsKey("cmp_reprompt")))
            {
                variables["cmp_reprompt"] = "false";
            }

            _experiments.Set(Platform, experiment);
        }

        return person with { Consent = isGiven };
    }

    private Wish Read(Call call)
    {
        var wish = call.Read<Wish>();
        Check(
            wish.Header, World.Secret("compliance-hash-secret"), wish.AppId, wish.AppVersion, wish.Language, wish.Platform, $"{wish.RequestTimestamp}", wish.SdkVersion, wish.UserId);
        return wish;
    }

    private Person Known(Wish wish) => (_people.Find(wish.UserId) ?? new Person()) with
    {
        AppId = wish.AppId, AppVersion = wish.AppVersion, Language = wish.Language, Platform = wish.Platform, SdkVersion = wish.SdkVersion, UserId = wish.UserId,
    };

    private Answer Done() => Answer.Json(new { status = "ok", responseTimestamp = Timestamp });

    private Answer Tell(Wish wish)
    {
        if (_people.Find(wish.UserId) is not { } person)
        {
            return Done();
        }

        var time = Timestamp;
        return Answer.Json(new
        {
            status = "ok",
            responseTimestamp = time,
            header = Sign(
                World.Secret("compliance-hash-secret"), person.AppId, person.AppVersion, person.Language, person.Platform, $"{time}", person.SdkVersion, person.UserId),
            userdata = new
            {
                appId = person.AppId,
                appVersion = person.AppVersion,
                language = person.Language,
                platform = person.Platform,
                sdkVersion = person.SdkVersion,
                userId = person.UserId,
                policyAcceptedTime = person.PolicyAcceptedTime,
                email = person.Email,
            },
        });
    }

    private Answer SendCode(Call call)
    {
        var wish = Read(call);
        var address = wish.Email ?? throw Refusal.Malformed("There is no address.");
        var code = World.NewCode(6);
        _people.Set(wish.UserId, Known(wish) with { Email = address }, wish.UserId);
        _codes.Set(wish.UserId, new Code(address, code, World.Now + CodeLifetime, 0), wish.UserId);
        _letters.Send(new Letter(address, "Your data", "With this code you will get what we know about you.", World.Now) { Code = code }, wish.UserId);
        return Done();
    }

    private Answer SendData(Call call)
    {
        var wish = Read(call);
        var code = _codes.Find(wish.UserId);
        if (code == null || !code.Address.Equals(wish.Email, StringComparison.OrdinalIgnoreCase) || code.Until < World.Now || code.Errors >= MostErrors)
        {
            return Refuse(new Refusal(403, "", 10006, "There is no such code."));
        }

        if (code.Text != wish.EmailVerificationCode)
        {
            // Answered and not thrown: a thrown refusal would take the count of tries back.
            _codes.Set(wish.UserId, code with { Errors = code.Errors + 1 }, wish.UserId);
            return Refuse(new Refusal(403, "", 10006, "The code is wrong."));
        }

        _codes.Remove(wish.UserId);
        _letters.Send(new Letter(code.Address, "What we know about you", Describe(wish), World.Now), wish.UserId);
        return Done();
    }

    /// <summary>Everything of the player, in whichever service of this world it lies.</summary>
    private Answer Forget(Call call)
    {
        foreach (var owner in OwnersOf(Read(call)))
        {
            World.Forget(owner);
        }

        return Done();
    }

    /// <summary>Whom studio and publisher know as this player.</summary>
    private IEnumerable<string> OwnersOf(Wish wish) =>
        new[] { wish.UserId, $"{_players.Find(wish.UserId)}", wish.Qid ?? "" }.Where(static owner => owner.Length > 0).Distinct();

    private string Describe(Wish wish)
    {
        var text = new StringBuilder();
        var known = OwnersOf(wish).SelectMany(owner => World.Database.Query(
            "select kind, value from records where owner = ?1 order by number desc", static row => (Kind: row.GetString(0), Value: row.GetString(1)), owner));

        // What there is little of says most about the player; what he did in the game comes last.
        var kinds = known.Where(static record => !Unreadable.Contains(record.Kind)).GroupBy(static record => record.Kind);
        foreach (var kind in kinds.OrderBy(static kind => kind.Count()))
        {
            // Of what happens often the last time is enough, or it would hide what was told once, such as which device he has.
            var values = kind.Select(static record => JsonNode.Parse(record.Value)).ToList();
            var isLong = values.Count > MostOfAKind && !Payments.Contains(kind.Key);
            var told = isLong ? values.DistinctBy(EventOf).Union(values.Take(MostOfAKind)).ToList() : values;
            string[] lines = [.. told.Select(Describe).Where(static line => line.Length > 0)];
            if (lines.Length == 0)
            {
                continue;
            }

            text.Append(text.Length > 0 ? "\n" : "").Append(char.ToUpperInvariant(kind.Key[0])).Append(ToWords(kind.Key[1..])).Append('\n');
            Array.ForEach(lines, line => text.Append("- ").Append(line).Append('\n'));
            if (values.Count > told.Count)
            {
                text.Append(CultureInfo.InvariantCulture, $"- and {values.Count - told.Count} more like these\n");
            }
        }

        return text.ToString().TrimEnd();
    }

    /// <summary>What has happened, in the words of the publisher or of the studio; none for what is no event. No two sales are the same.</summary>
    private static string? EventOf(JsonNode? value) => value is not JsonObject record ? null
        : $"{record["e"]}" == Sale ? $"{record}"
        : $"{record["qtrackEvent"]}{record["e"]}{(record["d"] as JsonObject)?["ev"]}";

    private static string Describe(JsonNode? value) => value switch
    {
        JsonObject record => string.Join(", ", record.Where(static member => !Key().IsMatch(member.Key) && Describe(member.Value).Length > 0).Select(Describe)),
        JsonArray list => string.Join(", ", list.Select(Describe)),
        JsonValue truth when truth.TryGetValue<bool>(out var isTrue) => isTrue ? "yes" : "no",
        _ => $"{value}",
    };

    private static string Describe(KeyValuePair<string, JsonNode?> member) => member.Value is JsonObject part
        ? Describe(part)
        : $"{ToWords(Meanings.GetValueOrDefault(member.Key, member.Key))}: {Describe(member.Value)}";

    /// <summary>Such as "accepted time" for "acceptedTime".</summary>
    private static string ToWords(string name) => WordStart().Replace(name, " ").Trim().ToLowerInvariant();

    [GeneratedRegex("[_-]+|(?<=[a-z])(?=[A-Z])")]
    private static partial Regex WordStart();

    /// <summary>Names of what opens something, whichever service keeps it. Others may read the letter too.</summary>
    [GeneratedRegex("(token|secret|signature|receipt|eventpayload)$|sendkey", RegexOptions.IgnoreCase)]
    private static partial Regex Key();

    private sealed record Wish(
        string AppId,
        string AppVersion,
        string UserId,
        string Platform,
        string SdkVersion,
        string Language,
        long RequestTimestamp,
        string Header,
        string? Qid = null,
        string? AgeInput = null,
        string? AgeCollectedTime = null,
        string? Email = null,
        string? EmailVerificationCode = null);

    private sealed record Person(
        string AppId = "",
        string AppVersion = "",
        string Language = "",
        string Platform = "",
        string SdkVersion = "",
        string UserId = "",
        string? PolicyAcceptedTime = null,
        string? Email = null,
        bool? Consent = null,
        bool? MayBeSold = null,
        string? Age = null,
        string? AgeTime = null);

    private sealed record Code(string Address, string Text, DateTimeOffset Until, int Errors);
}
