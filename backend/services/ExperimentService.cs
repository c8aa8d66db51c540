/*
 * Assigns experiment variants to players and records what the players then saw or did. An
 * assignment request is authorized, its experiment names are collected, and each name is resolved
 * to an experiment and then to a variant by hashing the name with the player ID. No assignment is
 * stored: the result carries a signed event payload, which the client sends back with its events.
 * SaveEvents recomputes that signature, so an event is accepted only for the player, experiment
 * and environment of the assignment. Both operations share the stored payload key, and both
 * authorize the player before doing anything else.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Assigns players to the variants of experiments, and stores the events that report the results. A player always gets the same variant.
/// </summary>
/// <remarks>
/// The records "experiments/NAME" and "experiments/NAME/PLAYER" override the default experiments. They have the same format.
/// </remarks>
internal sealed class ExperimentService : GatewayService
{
    private readonly Records<JsonObject> _experiments;
    /// <summary>
    /// Holds the key that signs event payloads. It is kept in a record so that later requests can
    /// check payloads issued earlier.
    /// </summary>
    private readonly Records<string> _keys;
    private readonly Records<Event> _events;
    private readonly EventRetention _eventRetention;
    /// <summary>
    /// Parsed on first use and then kept, unlike the overrides, which are read from the records for
    /// each request.
    /// </summary>
    private readonly Lazy<Dictionary<string, Experiment>> _defaults;

    public ExperimentService(BackendState state)
        : base(state)
    {
        _experiments = state.Records<JsonObject>("experiments");
        _keys = state.Records<string>("experiment keys");
        _events = state.Records<Event>("experiment events");
        _eventRetention = new EventRetention(state);
        _defaults = new(() =>
            JsonSerializer.Deserialize<Dictionary<string, Experiment>>(state.Experiments, SerializerOptions.CamelCase) ?? []);
        AddOperation("POST", "v3/assignments", AssignVariants);
        AddOperation("POST", "v3/events", SaveEvents);
    }

    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    private Response AssignVariants(ServiceRequest request)
    {
        var body = request.ReadBody<AssignmentRequest>();
        var playerId = FindAuthorizedPlayer(request, body.Qid);
        if (playerId == null)
        {
            return CreatePlayerError(body.Qid);
        }

        // An empty list of assignments passes this check and gives an empty result. Only a missing
        // list without the gamewide flag is an error.
        if (body is { Assignments: null, IncludeGamewideExperiments: false })
        {
            throw new ServiceException(
                400, "INVALID_PAYLOAD_ASSIGN_MULTI", ServiceException.InvalidRequestCode, "The request does not name any experiments.");
        }

        // Entries without an experiment name are dropped here without an error.
        var requestedNames = (body.Assignments ?? []).Select(static assignment => assignment.Experiment).OfType<string>();
        var gamewideNames = body.IncludeGamewideExperiments ? FindGamewideExperiments() : [];
        // Union removes duplicates, so an experiment that is both requested and gamewide is
        // assigned once. It also merges a default with its overrides, whose IDs "shop" and
        // "shop/123" both become "shop". ToList runs the assignments now, before the response is
        // built.
        var assignments = requestedNames.Union(gamewideNames).Select(name => AssignVariant(name, playerId, body)).ToList();
        return Response.Json(new { data = assignments });
    }

    /// <summary>Returns the names of the experiments that are marked as gamewide, which means that all players take part.</summary>
    private IEnumerable<string> FindGamewideExperiments() => _defaults.Value
        .Concat(_experiments.AllById()
            .Select(changed => KeyValuePair.Create(changed.Key, changed.Value.Deserialize<Experiment>(JsonOptions)!)))
        .Where(static experiment => experiment.Value.IsGamewide)
        .Select(static experiment => experiment.Key.Split('/')[0]);

    /// <summary>
    /// Resolves one name to an assignment or an error object, so that one unknown experiment does
    /// not fail the whole request. An override that has ended counts as missing, and the search
    /// goes on with the next source: the player's override, the override for all players, then the
    /// default.
    /// </summary>
    private object AssignVariant(string experimentName, string playerId, AssignmentRequest body)
    {
        // An override for this player takes precedence over an override for all players.
        var experiment = FindOverride($"{experimentName}/{playerId}", body)
            ?? FindOverride(experimentName, body)
            ?? _defaults.Value.GetValueOrDefault(experimentName);
        if (experiment == null)
        {
            return CreateAssignmentError(experimentName, "EXPERIMENT_DOES_NOT_EXIST", $"There is no experiment '{experimentName}'.");
        }

        // The key contains the experiment name, so a player's positions in different experiments
        // are independent of each other.
        if (ChooseVariant(experiment.Variants, $"{experimentName}/{playerId}") is not { } variant)
        {
            return CreateAssignmentError(
                experimentName, "VARIANT_NOT_FOUND", $"The experiment '{experimentName}' has no variant with a weight.");
        }

        var assignment = new Dictionary<string, object>
        {
            ["experiment"] = experimentName,
            ["variant"] = variant.Name,
            ["variables"] = variant.Variables,
        };
        // A missing flag also includes the payload; only an explicit false leaves it out.
        if (body.IncludeEventPayload != false)
        {
            // Hex digits contain no dots, so the payload splits into exactly four parts even if a
            // name contains one. The name "ab" becomes "6162".
            var payload = $"{EncodeAsHex(experimentName)}.{EncodeAsHex(variant.Name)}.{EncodeAsHex(body.Environment)}";
            assignment["eventPayload"] = $"{payload}.{SignPayload(payload, playerId)}";
        }

        return assignment;
    }

    private static object CreateAssignmentError(string experiment, string code, string message) =>
        new { experiment, error = new { code, message } };

    /// <summary>
    /// Chooses a variant according to the weights. The same key always gets the same variant. Returns null if no variant has a weight.
    /// </summary>
    private static Variant? ChooseVariant(List<Variant> variants, string key)
    {
        var totalWeight = variants.Sum(static variant => variant.Weight);
        if (totalWeight <= 0)
        {
            return null;
        }

        // The first four bytes of the hash, taken as an unsigned number, are reduced to the range
        // from 0 to totalWeight - 1. Changing a weight, or the order of the variants, can move
        // players to another variant.
        var position = BitConverter.ToUInt32(SHA256.HashData(Encoding.UTF8.GetBytes(key))) % totalWeight;
        var index = 0;
        // Walks through the weights until the position falls inside one. With weights 1 and 3, the
        // total is 4: position 0 selects the first variant, and position 2 becomes 1 after the
        // first weight is subtracted, which selects the second. A variant with weight 0 is passed
        // over.
        while (position >= variants[index].Weight)
        {
            position -= variants[index].Weight;
            index++;
        }

        return variants[index];
    }

    /// <summary>
    /// Returns the experiment that developers have set to replace a default experiment. Returns null if there is none, or if it has ended
    /// for the player.
    /// </summary>
    private Experiment? FindOverride(string id, AssignmentRequest body)
    {
        var experiment = _experiments.Find(id)?.Deserialize<Experiment>(JsonOptions);
        if (experiment == null)
        {
            return null;
        }

        // An override ends for players who have the attribute that one of its variants names.
        var attributes = body.Attributes ?? [];
        // Only the presence of the attribute counts, so an attribute with the value null ends the
        // override too. One matching variant ends the whole override, not just that variant.
        var hasEnded = experiment.Variants.Exists(variant => variant.Until != null && attributes.ContainsKey(variant.Until));
        return hasEnded ? null : experiment;
    }

    private Response SaveEvents(ServiceRequest request)
    {
        var body = request.ReadBody<EventRequest>();
        var playerId = FindAuthorizedPlayer(request, body.Qid);
        if (playerId == null)
        {
            return CreatePlayerError(body.Qid);
        }

        if (body.Events == null)
        {
            throw new ServiceException(400, "INVALID_PAYLOAD", ServiceException.InvalidRequestCode, "There are no events.");
        }

        // Runs once for each batch that passes the checks above, before the new events are stored.
        _eventRetention.DeleteExpired();
        // Each event gets its own result, in the order of the request, so a rejected event does
        // not stop the others from being stored.
        var results = body.Events.ConvertAll(experimentEvent => SaveEvent(experimentEvent, body.Environment, playerId));
        return Response.Json(new { data = results });
    }

    private object SaveEvent(Event experimentEvent, string environment, string playerId)
    {
        if (FindEventError(experimentEvent, environment, playerId) is { } error)
        {
            return new { experiment = experimentEvent.Experiment, success = false, error };
        }

        // Each accepted event gets a new ID, so an event that is sent twice is stored twice. The
        // player becomes the owner of the record.
        _events.Set(BackendState.CreateId(), experimentEvent, playerId);
        return new { experiment = experimentEvent.Experiment, success = true };
    }

    /// <summary>
    /// Returns the code of the first check that fails, or null if the event is valid. The signature
    /// is checked before the name and the environment, so those comparisons work on values that
    /// this service has signed.
    /// </summary>
    private string? FindEventError(Event experimentEvent, string environment, string playerId)
    {
        if (experimentEvent.Type is not ("view" or "result"))
        {
            return "NO_EVENT_TYPE";
        }

        if (string.IsNullOrEmpty(experimentEvent.EventPayload))
        {
            return "MISSING_EVENT_PAYLOAD";
        }

        if (experimentEvent.EventPayload.Split('.') is not [var name, var variant, var payloadEnvironment, var signature])
        {
            return "INVALID_EVENT_PAYLOAD";
        }

        // The player ID is part of the signed text but not of the payload, so a payload issued to
        // one player fails here for another.
        if (signature != SignPayload($"{name}.{variant}.{payloadEnvironment}", playerId))
        {
            return "INVALID_EVENT_PAYLOAD_MAC";
        }

        // The hex forms are compared, so the payload never has to be decoded.
        if (name != EncodeAsHex(experimentEvent.Experiment))
        {
            return "INVALID_EVENT_PAYLOAD_EXPERIMENT";
        }

        return payloadEnvironment == EncodeAsHex(environment) ? null : "INVALID_EVENT_PAYLOAD_ENVIRONMENT";
    }

    private static string EncodeAsHex(string text) => Convert.ToHexString(Encoding.UTF8.GetBytes(text));

    private string SignPayload(string text, string playerId)
    {
        var key = Convert.FromHexString(GetOrCreatePayloadKey());
        return Convert.ToHexString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes($"{text}/{playerId}")));
    }

    /// <summary>
    /// Creates 32 random bytes on first use and returns the stored key afterwards. Replacing the
    /// record would make payloads that are already with clients fail the signature check.
    /// </summary>
    private string GetOrCreatePayloadKey() =>
        _keys.GetOrAdd("payload", static () => Convert.ToHexString(RandomNumberGenerator.GetBytes(32)));

    /// <summary>
    /// Returns the ID of the requested player. Returns null if the ID is missing, or if the sender is another player. The app itself may
    /// act for any player.
    /// </summary>
    private string? FindAuthorizedPlayer(ServiceRequest request, string? requestedPlayerId)
    {
        if (!IsFromApp(request.HttpRequest))
        {
            // The signed token is tried first. It gives null only if the header has another form
            // or holds a session token, and then the session decides. A bad or expired signed
            // token throws instead of falling back.
            var senderId = FindPlayerInSignedToken(request.HttpRequest) ?? GetSession(request.HttpRequest).Owner;
            if (senderId != requestedPlayerId)
            {
                return null;
            }
        }

        return string.IsNullOrEmpty(requestedPlayerId) ? null : requestedPlayerId;
    }

    /// <summary>
    /// Returns the ID of the player from a signed token, which clients send if they have no session. Returns null for a session token.
    /// </summary>
    private string? FindPlayerInSignedToken(Request request)
    {
        var authorization = request.GetHeader("Authorization")?.Split(' ');
        // Anything but the word "token" and one value, separated by a single space, is left to the
        // session check.
        if (authorization is not ["token", var token] || token.StartsWith("JWT.", StringComparison.Ordinal))
        {
            return null;
        }

        // Base64 decodes to fewer bytes than it has characters, so the buffer is large enough for
        // any token.
        var bytes = new byte[token.Length];
        var isBase64 = Convert.TryFromBase64String(token, bytes, out var byteCount);
        var fields = Encoding.UTF8.GetString(bytes, 0, byteCount).Split('|');
        // The decoded text must have five fields separated by "|": signature, "vrel", player ID,
        // app ID and expiry. The app ID must also match the request's header, so a token for one
        // app does not work with another.
        if (!isBase64
            || fields is not [var signature, "vrel", var playerId, var appId, var expiry]
            || appId != request.GetHeader("app-id")
            || signature != CreateSignature($"vrel|{playerId}|{appId}|{expiry}"))
        {
            throw ServiceException.AccessDenied("zav.auth.signatureinvalid", "The signature is wrong.");
        }

        // The expiry is in Unix seconds by the backend's own clock. A token whose expiry equals
        // the current second has already expired.
        if (!long.TryParse(expiry, out var expirySeconds) || expirySeconds <= State.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.SessionExpired();
        }

        return playerId;
    }

    /// <summary>
    /// Returns lowercase hex, unlike SignPayload. The comparison with the token is case-sensitive,
    /// so the case matters.
    /// </summary>
    private string CreateSignature(string text)
    {
        var key = $"{State.GetSecret("experiments-secret")}|{State.GetSecret("experiments-seed")}";
        return Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(text)));
    }

    private static Response CreatePlayerError(string? requestedPlayerId) =>
        Response.Json(new
        {
            error = new { code = "QID_NOT_FOUND", message = $"'{requestedPlayerId}' is not the player of this session." },
        });

    private sealed record AssignmentRequest(
        string? Qid = null,
        List<RequestedExperiment>? Assignments = null,
        string Environment = "production",
        bool? IncludeEventPayload = null,
        Dictionary<string, JsonNode?>? Attributes = null,
        bool IncludeGamewideExperiments = false);

    private sealed record RequestedExperiment(string? Experiment = null);

    private sealed record EventRequest(string? Qid = null, List<Event>? Events = null, string Environment = "production");

    private sealed record Event(
        string Experiment, string? Type = null, string? EventPayload = null, Dictionary<string, string>? Attributes = null);

    /// <summary>
    /// An experiment whose variants give no weights splits players evenly, because each weight
    /// defaults to 1.
    /// </summary>
    private sealed record Experiment(List<Variant> Variants, bool IsGamewide = false);

    /// <param name="Until">The name of a player attribute. The experiment no longer applies to players who have this attribute.</param>
    private sealed record Variant(string Name, JsonObject Variables, int Weight = 1, string? Until = null);
}
