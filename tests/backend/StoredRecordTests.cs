/*
 * Guards the names and formats that players' databases, issued tokens and the developer console
 * depend on. A table holds one JSON sample for each kind of record; each sample is read into the
 * type that the backend uses and written again, and no value may get lost. The types are found by
 * FindRecordTypes, which searches the live objects of the backend by reflection, so a second test
 * can also demand that the table is complete. Further tests check that tokens with fixed claims
 * are still accepted and that the names of the fault kinds still exist.
 */
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Nexo.Tests;
using Xunit;

namespace Backend.Tests;

/// <summary>
/// Reads records as they are stored in the databases of players. If a test fails after a member was renamed, restore the stored name, or
/// players lose this data.
/// </summary>
public sealed class StoredRecordTests
{
    /// <summary>The record kinds, each with the JSON of a record that has a value for every member.</summary>
    public static TheoryData<string, string> StoredRecords => new()
    {
        // Sign-in
        { "sessions", """{"Id":"34723a82","Player":1000000007,"Network":47,"Expires":"2026-03-02T10:00:00+00:00"}""" },
        {
            "game accounts",
            """
            {"Id":1000000007,"App":"5120347","User":1000000008,
            "Logins":{"FB":{"Id":"1001","Name":"Ada","IsVerified":false,"IsOptedIn":true,"IsAttributed":true}}}
            """
        },
        {
            "user accounts",
            """
            {"Id":1000000008,"Owner":"1000000007","SsoToken":"5a0f","Since":"2026-03-02T09:00:00+00:00",
            "Logins":{"EMAIL":{"Id":"ada@people.example","Name":"Ada","IsVerified":false,"IsOptedIn":true,"IsAttributed":true}},
            "NextEmail":"bea@people.example"}
            """
        },
        { "installations", """{"Id":"1000000009","Secret":"77ab","Account":1000000007}""" },
        {
            "handshakes",
            """
            {"Id":"a1","Code":"12345678","Owner":"1000000007","Until":"2026-03-02T09:15:00+00:00","Page":"b2",
            "Proof":{"Kind":"EMAIL","Id":"ada@people.example","Name":"Ada","IsVerified":false},"IsCanceled":true}
            """
        },
        { "email codes", """{"Text":"123456","Until":"2026-03-02T09:15:00+00:00","Errors":2}""" },
        { "email tokens", """{"Address":"ada@people.example","Until":"2026-03-02T09:15:00+00:00"}""" },
        { "email links", """{"Address":"ada@people.example","Until":"2026-03-02T09:15:00+00:00"}""" },
        { "login links", """{"Type":"FB","Id":"1001"}""" },
        { "pins", """{"Player":1000000007,"Expires":"2026-03-02T09:15:00+00:00"}""" },
        {
            "network tokens",
            """{"Network":"FB","Person":"1001","Expires":"2026-05-01T09:00:00+00:00","Permissions":["email"],"Nonce":"7"}"""
        },
        { "captchas", """{"Wanted":"corn","Shown":["cow","corn"],"Token":"c3"}""" },
        { "traced players", """{"Qid":"1000000007","Gid":"5120347"}""" },
        { "transfers", """[{"oldSIWAId":"001.a","newSIWAId":"002.b","status":"COMPLETED"}]""" },

        // Consent
        {
            "policies",
            """
            {"AppId":"farm","AppVersion":"1.2","Language":"en","Platform":"android","SdkVersion":"1.9.0","UserId":"ada",
            "PolicyAcceptedTime":"1772442000","Email":"ada@people.example","Consent":true,"MayBeSold":false,"Age":"34",
            "AgeTime":"1772442001"}
            """
        },
        { "policy codes", """{"Address":"ada@people.example","Text":"123456","Until":"2026-03-02T09:15:00+00:00","Errors":2}""" },
        { "email choices", """{"Everywhere":1,"Apps":{"5120347":{"OptOut":1,"Categories":{"news":1}}}}""" },

        // Purchases and gifts
        { "begun card payments", """{"ProductId":"pack","Payer":"1000000007"}""" },
        {
            "card payments",
            """{"Id":"d4","ProductId":"pack","Payer":"1000000007","Price":4.99,"Card":"card_e5","Time":"2026-03-02T09:00:00+00:00"}"""
        },
        { "purses", """{"Email":"ada@people.example","Cards":[{"Id":"card_e5","Brand":"visa","Digits":"4242"}]}""" },
        { "card gate", """{"Screen":"denied","Authorization":"parent","Availability":"none"}""" },
        { "screenings", """{"Result":"blocked","Blocked":["store"]}""" },
        {
            "gifts",
            """
            {"product":"pack","amount":3,"sourceType":"WEB_STORE","payload":[{"id":"coins","amount":100,"target":"farm",
            "metadata":{"color":"red"}}],"id":"f6","status":"WAITING","redeemNotifType":1,"messageId":"m7","extraPayload":"ribbon"}
            """
        },
        {
            "codes",
            """
            {"product":"pack","amount":3,"sourceType":"CODE","payload":[{"id":"coins","amount":100,"target":"farm",
            "metadata":{"color":"red"}}],"appId":"farm","isPublished":false,
            "start":"2026-03-02T09:00:00+00:00","end":"2026-04-02T09:00:00+00:00","limit":50,"used":7}
            """
        },
        {
            "web store visitors",
            """{"qid":"1000000007","kuid":"ada","player_name":"Ada","wallet":[{"key":"gold","amount":"70","currency_name":"Gold"}]}"""
        },
        {
            "web store visits",
            """
            {"Id":"a8","Visitor":{"qid":"1000000007","kuid":"ada","player_name":"Ada",
            "wallet":[{"key":"gold","amount":"70","currency_name":"Gold"}]},"LeadsBack":true,"Until":"2026-03-02T10:00:00+00:00"}
            """
        },

        // Messages
        { "push contacts", """{"ClientId":5,"Platform":"android","ProductId":"5120347","Token":"b9","Locale":"en_US"}""" },
        { "email contacts", """{"Email":"ada@people.example","Locale":"en_US","IsVerified":true,"NewEmail":"bea@people.example"}""" },
        { "notifications", """{"Channel":"push","Message":{"title":"Harvest"},"Sent":"2026-03-02T09:00:00+00:00"}""" },
        { "inboxes", """{"Id":12,"Channel":"news","Owner":"1000000007","Message":{"title":"Harvest"}}""" },
        { "messages read", """{"Count":4,"Lastread":"2026-03-02"}""" },
        {
            "letters",
            """
            {"To":"ada@people.example","Subject":"Hello","Text":"Welcome.","Sent":"2026-03-02T09:00:00+00:00","Code":"123456",
            "Link":"https://accounts.quenza.example/b2"}
            """
        },
        { "network requests", """{"From":"1001","To":["1002"],"Message":"Help me","Data":"corn"}""" },

        // Moderation, experiments and developer settings
        { "moderation", """{"state":"WARNED","incidentTag":"i1","reasonId":"chat","expireTimestamp":1772445600,"isInformed":true}""" },
        { "experiment events", """{"Experiment":"prices","Type":"seen","EventPayload":"cHJpY2Vz","Attributes":{"level":"7"}}""" },
        {
            "location",
            """
            {"countryCode":"FR","region":"IDF","city":"Paris","postalCode":"75001","areaCode":"1","metroCode":"2","latitude":"48.86",
            "longitude":"2.35","ip":"192.0.2.9","isEEA":true,"isEU":true}
            """
        },
        {
            "faults",
            """
            {"Kind":"Refusing","Address":"quenza.example/session","Owner":"1000000007","Times":2,"Seconds":1.5,"Status":429,
            "Headers":{"Retry-After":"60"},"Body":"later"}
            """
        },
    };

    [Theory]
    [MemberData(nameof(StoredRecords))]
    public async Task AStoredRecordKeepsAllItsValues(string kind, string storedJson)
    {
        // The backend is started because the types are looked up in its objects; no request is
        // sent to it.
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Fails with an exception if the kind in the table is no longer found in the backend, for
        // example after the kind itself was renamed.
        var recordType = FindRecordTypes(backend.State)[kind];

        // The sample passes through the type in both directions with the same options. If the
        // member "Network" of a session were renamed, the 47 would have no place in the object and
        // would be missing under its stored name in the new JSON.
        var record = JsonSerializer.Deserialize(storedJson, recordType, SerializerOptions.Unchanged);
        var newJson = JsonSerializer.Serialize(record, recordType, SerializerOptions.Unchanged);

        // The check looks for values of the sample that did not survive, so a member can be
        // protected only if the sample has a value for it. Extend the sample when a record type
        // gets a new member.
        Assert.Empty(StoredJson.FindLostValues(storedJson, newJson));
    }

    [Fact]
    public async Task EveryStoredRecordTypeIsTested()
    {
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Kinds that hold a type from another library, such as int, are left out, since the
        // backend has no members of theirs that could be renamed.
        var storedKinds = FindRecordTypes(backend.State).Where(static kindAndType => IsBackendType(kindAndType.Value));
        var testedKinds = StoredRecords.Select(static row => row.Data.Item1);
        // Both lists are sorted because the search finds the kinds in no useful order. The
        // comparison works both ways: a new kind without a sample fails, and so does a sample
        // whose kind is gone or which is listed twice.
        Assert.Equal(storedKinds.Select(static kindAndType => kindAndType.Key).Order(), testedKinds.Order());
    }

    /// <summary>The purpose and the claims of a token, and a request that needs this token.</summary>
    [Theory]
    [InlineData(
        "sessions",
        """{"sub":"1000000007","iss":"quenza","jti":"34723a82","iat":1772442000,"exp":1772445600}""",
        "GET",
        "https://api.quenza.example/session",
        null)]
    [InlineData(
        "studio",
        """{"iss":"farm","sub":"ada","exp":1772445600}""",
        "POST",
        "https://proxy.vrelworks.example/iap/screen",
        """
        {"appId":"farm","appVersion":"1.2","platform":"android","requestTimestamp":99,"sdkVersion":"1.9.0","userId":"ada",
        "payload":{"appId":"5120347","networkId":"50"}}
        """)]
    [InlineData(
        "transfers",
        """{"sub":"ada","aud":["game"],"exp":1772445600}""",
        "POST",
        "https://transfers.vrelworks.example/get-transfers-for-user",
        """{"userId":"ada"}""")]
    public async Task ATokenIssuedEarlierIsAccepted(string purpose, string claims, string method, string url, string? body)
    {
        // The claims are written out in each row instead of being created by the services, so the
        // test notices when a service stops understanding the claims it once issued.
        await using var backend = await TestBackend.Start(Transport.Embedded);
        // Equals the "jti" claim of the first row, which is how the token and the stored session
        // belong together. The "exp" claim is 3600 seconds after "iat" and denotes the same moment
        // as the "Expires" of the session.
        const string sessionId = "34723a82";
        const string session = $$"""{"Id":"{{sessionId}}","Player":1000000007,"Network":47,"Expires":"2026-03-02T10:00:00+00:00"}""";
        // Stored as plain JSON under the names used in the databases, so the service has to read
        // it with its own type. The session is present for all rows, though only the first one
        // refers to it.
        backend.State.Records<JsonNode>("sessions").Set(sessionId, JsonNode.Parse(session)!);

        // The signer is created for the purpose in the row, and the request goes to a service that
        // expects tokens of this purpose.
        var token = new TokenSigner(backend.State, purpose).CreateToken(JsonNode.Parse(claims));
        // Session tokens are sent with the prefix "JWT." and the others as bearer tokens.
        var authorization = purpose == "sessions" ? $"JWT.{token}" : $"Bearer {token}";
        Assert.Equal(200, (await backend.Send(method, url, body, authorization)).Status);
    }

    /// <summary>Fault kinds are stored by name, and the developer console sends these names, so they must not change.</summary>
    [Fact]
    public void FaultKindsKeepTheirNames()
    {
        // Add new kinds here once they are stored, but do not adapt an existing name to a renamed
        // member; that would hide the very change this test reports.
        const string storedNames =
            "Silent Slow Refusing Broken Expired Lost Challenge Captcha Taken Gone TokenRefused Link EventRefused BatchRefused";
        // Yields the stored names that the enumeration lacks. A new kind therefore passes
        // unnoticed, while a renamed or removed one is reported.
        Assert.Empty(storedNames.Split(' ').Except(Enum.GetNames<FaultKind>()));
    }

    /// <summary>
    /// An array is judged by the type of its elements. Other types have no element type and are
    /// judged themselves, so a List of backend records would count as a type of the .NET library.
    /// </summary>
    private static bool IsBackendType(Type type) => (type.GetElementType() ?? type).Assembly == typeof(BackendState).Assembly;

    /// <summary>Returns the .NET type that stores each kind of record, by the name of the kind.</summary>
    /// <remarks>
    /// Many of the types are private. This method therefore searches the objects in all fields of the services, and in their fields, for
    /// instances of <see cref="Records{T}"/>.
    /// </remarks>
    private static Dictionary<string, Type> FindRecordTypes(BackendState state)
    {
        // The same kind may be found in several objects. The indexer then overwrites the entry,
        // where Add would throw an exception.
        var recordTypes = new Dictionary<string, Type>();
        // Objects can refer to each other in circles, which would keep the search running forever.
        // They are compared by reference, so that two different objects with equal contents are
        // both searched.
        var visitedObjects = new HashSet<object>(ReferenceEqualityComparer.Instance);
        // The state alone is not enough as a start: the services keep records in their own fields,
        // so they are created here from the same state.
        var pendingObjects = new Stack<object?>([state, .. Routes.Create(state)]);
        while (pendingObjects.TryPop(out var current))
        {
            // These values end the search. The check for primitive types is essential: an int has
            // a field that is an int itself, and reflection returns it as a new object each time,
            // so the set of visited objects would never stop it. Reflection objects would lead
            // into the internals of the runtime.
            var hasNoRecords = current is null or string or MemberInfo || current.GetType().IsPrimitive;
            // Add returns false for an object that was already visited. It runs only for objects
            // worth searching, so the set stays free of strings and primitive values.
            if (hasNoRecords || !visitedObjects.Add(current!))
            {
                continue;
            }

            var type = current!.GetType();
            // The elements of an array are not fields, so they are read separately. Lists and
            // dictionaries need no case of their own, because they keep their elements in arrays
            // that are found through their private fields.
            object?[] children = current is Array array ? [.. array.Cast<object?>()] : GetFieldValues(current);
            if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Records<>))
            {
                // The record kind is the only string in Records<T>.
                var kind = children.OfType<string>().Single();
                // Records<int> with the kind "campaigns", for example, gives the entry "campaigns"
                // with the type int. Single, above, throws an exception if Records<T> ever gets a
                // second field that holds a string, so the kind cannot be confused silently.
                recordTypes[kind] = type.GetGenericArguments()[0];
            }

            // The contents of Records<T> are searched as well. Null values are pushed too and
            // dropped when they are taken from the stack.
            foreach (var child in children)
            {
                pendingObjects.Push(child);
            }
        }

        return recordTypes;
    }

    /// <summary>Returns the values of all instance fields, including the private fields of base classes.</summary>
    private static object?[] GetFieldValues(object owner)
    {
        // DeclaredOnly belongs to the loop below: each class contributes just its own fields.
        // Without it, inherited fields that are not private would be returned once for each level.
        const BindingFlags declaredFields =
            BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var values = new List<object?>();
        // Asking only the object's own type would miss the private fields of its base classes, and
        // any records in them. The loop ends after object, whose base type is null.
        for (var type = owner.GetType(); type != null; type = type.BaseType)
        {
            values.AddRange(type.GetFields(declaredFields).Select(field => field.GetValue(owner)));
        }

        return [.. values];
    }
}
