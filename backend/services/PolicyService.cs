using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Backend;

/// <summary>
/// Stores the players' decisions about terms, consent and age. If players request it, sends them a copy of all their data or deletes the
/// data.
/// </summary>
internal sealed partial class PolicyService : StudioService
{
    private const int CodeLength = 6;
    private const string PersonRecordKind = "policies";
    private const string CodeRecordKind = "policy codes";
    private const string SaleEventType = "r";
    private const int MaxErrors = 5;
    private const int MaxRecordsPerKind = 20;
    private static readonly TimeSpan CodeLifetime = TimeSpan.FromMinutes(15);

    /// <summary>
    /// The kinds of records that are omitted from the data sent to players, because they contain credentials or no readable
    /// information.
    /// </summary>
    private static readonly string[] OmittedKinds =
        ["letters", CodeRecordKind, "email codes", "sessions", "installations", "handshakes", WebStoreVisitors.VisitRecordKind];

    /// <summary>
    /// The kinds of records that contain payments. The e-mail with a player's data lists all payments, but shortens other long lists.
    /// </summary>
    private static readonly string[] PaymentKinds = ["card payments", "web store orders"];

    /// <summary>Readable names of event fields, by the abbreviations under which the fields are stored.</summary>
    private static readonly Dictionary<string, string> FieldNames = new()
    {
        ["t"] = "time",
        ["u"] = "player",
        ["a"] = "app",
        ["e"] = "kind",
        ["i"] = "session",
        ["st"] = "seconds played",
        ["ev"] = "event",
        ["o"] = "order",
    };

    private readonly Records<Person> _people;
    private readonly Records<Code> _codes;
    private readonly Records<JsonValue> _terms;
    private readonly Records<JsonObject> _experiments;
    private readonly StudioPlayers _players;
    private readonly Mailbox _mailbox;

    public PolicyService(BackendState state)
        : base(state)
    {
        _people = state.Records<Person>(PersonRecordKind);
        _codes = state.Records<Code>(CodeRecordKind);
        _terms = state.Records<JsonValue>("terms");
        _experiments = state.Records<JsonObject>("experiments");
        _players = new StudioPlayers(state);
        _mailbox = new Mailbox(state);

        // Developers set the time of the last change in the record "terms/changed", in seconds since 1970.
        AddOperation("POST", "legal/amended", _ => Response.Json(
            new { status = "ok", responseTimestamp = Timestamp, version = $"{_terms.Find("changed")}" }));
        AddDecisionOperation("accept", static (person, _, now) => person with { PolicyAcceptedTime = now });
        AddDecisionOperation("consent/accept", (person, _, _) => ApplyConsent(person, hasConsented: true));
        AddDecisionOperation("consent/deny", (person, _, _) => ApplyConsent(person, hasConsented: false));
        AddDecisionOperation("ccpa/accept", static (person, _, _) => person with { MayBeSold = true });
        AddDecisionOperation("ccpa/deny", static (person, _, _) => person with { MayBeSold = false });
        AddDecisionOperation(
            "age-gate-data", static (person, body, _) => person with { Age = body.AgeInput, AgeTime = body.AgeCollectedTime });
        AddOperation("POST", "get-user-data", request => CreateUserDataResponse(ReadSignedBody(request)));
        AddOperation("POST", "personal-data/show", SendCode);
        AddOperation("POST", "personal-data/verify-email", VerifyCodeAndSendData);
        AddOperation("POST", "personal-data/delete", DeleteData);
    }

    private void AddDecisionOperation(string path, Func<Person, PolicyRequest, string, Person> applyDecision) =>
        AddOperation("POST", path, request =>
    {
        var body = ReadSignedBody(request);
        var now = State.Now.UtcDateTime.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        var person = applyDecision(GetPerson(body), body, now);
        _people.Set(body.UserId, person, owner: body.UserId);
        return CreateEmptyResponse();
    });

    private Person ApplyConsent(Person person, bool hasConsented)
    {
        DisableConsentReprompt();
        return person with { Consent = hasConsented };
    }

    /// <summary>Turns off the developer setting that makes the game ask for consent again, because the player has just decided.</summary>
    private void DisableConsentReprompt()
    {
        const string ExperimentName = "cmp_ad_consent";
        const string RepromptKey = "cmp_reprompt";
        if (_experiments.Find(ExperimentName) is not { } experiment || experiment["variants"] is not JsonArray variants)
        {
            return;
        }

        foreach (var variant in variants)
        {
            if (variant?["variables"] is JsonObject variables && variables.ContainsKey(RepromptKey))
            {
                variables[RepromptKey] = "false";
            }
        }

        _experiments.Set(ExperimentName, experiment);
    }

    private PolicyRequest ReadSignedBody(ServiceRequest request)
    {
        var body = request.ReadBody<PolicyRequest>();
        CheckSignature(
            body.Header,
            State.GetSecret("compliance-hash-secret"),
            body.AppId,
            body.AppVersion,
            body.Language,
            body.Platform,
            $"{body.RequestTimestamp}",
            body.SdkVersion,
            body.UserId);
        return body;
    }

    private Person GetPerson(PolicyRequest body) => (_people.Find(body.UserId) ?? new Person()) with
    {
        AppId = body.AppId,
        AppVersion = body.AppVersion,
        Language = body.Language,
        Platform = body.Platform,
        SdkVersion = body.SdkVersion,
        UserId = body.UserId,
    };

    private Response CreateEmptyResponse() => Response.Json(new { status = "ok", responseTimestamp = Timestamp });

    private Response CreateUserDataResponse(PolicyRequest body)
    {
        if (_people.Find(body.UserId) is not { } person)
        {
            return CreateEmptyResponse();
        }

        var timestamp = Timestamp;
        return Response.Json(new
        {
            status = "ok",
            responseTimestamp = timestamp,
            header = Sign(
                State.GetSecret("compliance-hash-secret"),
                person.AppId,
                person.AppVersion,
                person.Language,
                person.Platform,
                $"{timestamp}",
                person.SdkVersion,
                person.UserId),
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

    private Response SendCode(ServiceRequest request)
    {
        var body = ReadSignedBody(request);
        var address = body.Email ?? throw ServiceException.Malformed("There is no e-mail address.");
        var code = BackendState.CreateNumericCode(CodeLength);
        _people.Set(body.UserId, GetPerson(body) with { Email = address }, owner: body.UserId);
        _codes.Set(body.UserId, new Code(address, code, State.Now + CodeLifetime, Errors: 0), owner: body.UserId);
        const string Text = "Enter this code in the game, and we will send you your data.";
        var email = new Email(address, "Your data", Text, State.Now) { Code = code };
        _mailbox.Send(email, body.UserId);
        return CreateEmptyResponse();
    }

    private Response VerifyCodeAndSendData(ServiceRequest request)
    {
        var body = ReadSignedBody(request);
        var code = _codes.Find(body.UserId);
        if (code == null || !IsUsable(code, body.Email))
        {
            return CreateErrorResponse(ServiceException.AccessDenied("No valid code was sent to this address."));
        }

        if (code.Text != body.EmailVerificationCode)
        {
            // Return the exception instead of throwing it, which would roll back the number of wrong codes.
            _codes.Set(body.UserId, code with { Errors = code.Errors + 1 }, owner: body.UserId);
            return CreateErrorResponse(ServiceException.AccessDenied("The code is wrong."));
        }

        // The code stays valid, because players enter it again if the game has not received this response.
        _mailbox.Send(new Email(code.Address, "What we know about you", DescribeData(body), State.Now), body.UserId);
        return CreateEmptyResponse();
    }

    private bool IsUsable(Code code, string? address) =>
        code.Address.Equals(address, StringComparison.OrdinalIgnoreCase) && code.Until >= State.Now && code.Errors < MaxErrors;

    /// <summary>Deletes all data of the player, in every service.</summary>
    private Response DeleteData(ServiceRequest request)
    {
        foreach (var owner in GetOwners(ReadSignedBody(request)))
        {
            State.DeletePlayerData(owner);
        }

        return CreateEmptyResponse();
    }

    /// <summary>Returns the IDs under which the player's records are stored: the studio's user ID and the publisher's player ID.</summary>
    private IEnumerable<string> GetOwners(PolicyRequest body)
    {
        string[] owners = [body.UserId, $"{_players.Find(body.UserId)}", body.Qid ?? ""];
        return owners.Where(static owner => owner.Length > 0).Distinct();
    }

    private IEnumerable<(string Kind, string Value)> FindRecords(string owner) => State.Database.Query(
        "select kind, value from records where owner = ?1 order by number desc",
        static row => (row.GetString(0), row.GetString(1)),
        owner);

    /// <summary>Returns the player's data as readable text, with a section for each kind of record.</summary>
    private string DescribeData(PolicyRequest request)
    {
        var recordsByKind = GetOwners(request)
            .SelectMany(FindRecords)
            .Where(static record => !OmittedKinds.Contains(record.Kind))
            .GroupBy(static record => record.Kind, static record => JsonElement.Parse(record.Value));

        // Kinds with few records say the most about the player, so they come first.
        var sections = recordsByKind.OrderBy(static records => records.Count())
            .Select(static records => DescribeRecords(records.Key, [.. records]))
            .OfType<string>();
        return string.Join("\n\n", sections).TrimEnd();
    }

    /// <summary>
    /// Returns a headline and one line for each record, or null if no record contains readable data. Long lists are shortened, except for
    /// payments.
    /// </summary>
    private static string? DescribeRecords(string kind, List<JsonElement> records)
    {
        var listedRecords = PaymentKinds.Contains(kind) ? records : SelectRepresentativeRecords(records);
        var lines = listedRecords.Select(DescribeValue).Where(static line => line.Length > 0).Select(static line => $"- {line}").ToList();
        if (lines.Count == 0)
        {
            return null;
        }

        var headline = char.ToUpperInvariant(kind[0]) + ToWords(kind[1..]);
        var omittedCount = records.Count - listedRecords.Count;
        if (omittedCount > 0)
        {
            lines.Add($"- and {omittedCount} more like these");
        }

        return string.Join('\n', lines.Prepend(headline));
    }

    /// <summary>
    /// Reduces a long list to the latest records and one record of each event type, so that rare information, such as the player's device,
    /// is not lost.
    /// </summary>
    private static List<JsonElement> SelectRepresentativeRecords(List<JsonElement> records) => records.Count > MaxRecordsPerKind
        ? [.. records.DistinctBy(GetEventType).Union(records.Take(MaxRecordsPerKind))]
        : records;

    /// <summary>
    /// Returns a string that identifies the type of an event, or null if the value is not an object. For a sale, returns the whole event,
    /// so that every sale is listed.
    /// </summary>
    private static string? GetEventType(JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Object)
        {
            return null;
        }

        var kind = $"{FindField(value, "e")}";
        return kind == SaleEventType
            ? $"{value}"
            : $"{FindField(value, "qtrackEvent")}{kind}{FindField(FindField(value, "d"), "ev")}";
    }

    /// <summary>Returns a field of an object, or null if the value is not an object or has no such field.</summary>
    private static JsonElement? FindField(JsonElement? value, string name) =>
        value is { ValueKind: JsonValueKind.Object } record && record.TryGetProperty(name, out var field) ? field : null;

    /// <summary>Returns a value as readable text, for example "counter: bread, level: 3".</summary>
    /// <remarks>An event can contain a field twice, which <see cref="JsonElement"/> allows and <see cref="JsonObject"/> does not.</remarks>
    private static string DescribeValue(JsonElement value) => value.ValueKind switch
    {
        JsonValueKind.Object => string.Join(", ", value.EnumerateObject().Where(IsReadable).Select(DescribeField)),
        JsonValueKind.Array => string.Join(", ", value.EnumerateArray().Select(DescribeValue)),
        JsonValueKind.True => "yes",
        JsonValueKind.False => "no",
        _ => $"{value}",
    };

    private static bool IsReadable(JsonProperty field) => !CredentialField().IsMatch(field.Name) && DescribeValue(field.Value).Length > 0;

    private static string DescribeField(JsonProperty field)
    {
        var description = DescribeValue(field.Value);
        var isObject = field.Value.ValueKind == JsonValueKind.Object;
        return isObject ? description : $"{ToWords(FieldNames.GetValueOrDefault(field.Name, field.Name))}: {description}";
    }

    /// <summary>Splits a name into lowercase words, for example "acceptedTime" into "accepted time".</summary>
    private static string ToWords(string name) => WordStart().Replace(name, " ").Trim().ToLowerInvariant();

    [GeneratedRegex("[_-]+|(?<=[a-z])(?=[A-Z])")]
    private static partial Regex WordStart();

    /// <summary>
    /// Matches the names of fields that contain credentials. These fields are omitted from the e-mail with the player's data, because other
    /// people may be able to read it.
    /// </summary>
    [GeneratedRegex("(token|secret|signature|receipt|eventpayload)$|sendkey", RegexOptions.IgnoreCase)]
    private static partial Regex CredentialField();

    private sealed record PolicyRequest(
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
