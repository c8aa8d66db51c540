using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Gives each player a variant of each experiment, always the same one, and takes what he did with it. An experiment comes from the settings
/// of the world, or from the records "experiments", where it is written alike and "name/player" is meant for one player alone. A player is
/// known by his session, or by the signature of a client without one.
/// </summary>
internal sealed class ExperimentService : GatewayService
{
    private readonly Records<JsonObject> _experiments;
    private readonly Records<string> _keys;
    private readonly Records<Event> _events;
    private readonly Lazy<Dictionary<string, Experiment>> _defaults;

    public ExperimentService(World world)
        : base(world)
    {
        _experiments = world.Records<JsonObject>("experiments");
        _keys = world.Records<string>("experiment keys");
        _events = world.Records<Event>("experiment events");
        _defaults = new(() => JsonSerializer.Deserialize<Dictionary<string, Experiment>>(world.Experiments, JsonForms.CamelCase) ?? []);
        On("POST", "v3/assignments", Assign);
        On("POST", "v3/events", Log);
    }

    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    private Answer Assign(Call call)
    {
        var wish = call.Read<Wish>();
        var player = PlayerOf(call, wish.Qid);
        if (player == null)
        {
            return NoSuchPlayer(wish.Qid);
        }

        var gamewide = wish.IncludeGamewideExperiments ? FindGamewide() : [];
        var asked = wish.Assignments
            ?? (wish.IncludeGamewideExperiments ? [] : throw new Refusal(400, "INVALID_PAYLOAD_ASSIGN_MULTI", 10006, "No experiments are named."));
        return Answer.Json(new
        {
            data = asked.Select(static asked => asked.Experiment).OfType<string>().Union(gamewide).Select(name => Choose(name, player, wish)).ToList(),
        });
    }

    /// <summary>The experiments in which all players take part.</summary>
    private IEnumerable<string> FindGamewide() => _defaults.Value
        .Concat(_experiments.AllById().Select(changed => KeyValuePair.Create(changed.Key, changed.Value.Deserialize<Experiment>(Form)!)))
        .Where(static experiment => experiment.Value.IsGamewide)
        .Select(static experiment => experiment.Key.Split('/')[0]);

    private object Choose(string name, string player, Wish wish)
    {
        var experiment = FindChanged($"{name}/{player}", wish) ?? FindChanged(name, wish) ?? _defaults.Value.GetValueOrDefault(name);
        if (experiment == null || experiment.Variants.Sum(static variant => variant.Weight) is not (> 0 and var all))
        {
            var (code, message) = experiment == null
                ? ("EXPERIMENT_DOES_NOT_EXIST", $"There is no experiment '{name}'.")
                : ("VARIANT_NOT_FOUND", $"The experiment '{name}' has no variant for anybody.");
            return new { experiment = name, error = new { code, message } };
        }

        var place = BitConverter.ToUInt32(SHA256.HashData(Encoding.UTF8.GetBytes($"{name}/{player}"))) % all;
        var variant = experiment.Variants.First(variant => (place -= variant.Weight) < 0);
        var answer = new Dictionary<string, object> { ["experiment"] = name, ["variant"] = variant.Name, ["variables"] = variant.Variables };
        if (wish.IncludeEventPayload != false)
        {
            var about = $"{Encode(name)}.{Encode(variant.Name)}.{Encode(wish.Environment)}";
            answer["eventPayload"] = $"{about}.{Sign(about, player)}";
        }

        return answer;
    }

    /// <summary>What a developer has set, unless the player has told meanwhile what it was to ask him for.</summary>
    private Experiment? FindChanged(string id, Wish wish) =>
        _experiments.Find(id)?.Deserialize<Experiment>(Form) is { } changed
        && !changed.Variants.Exists(variant => variant.Until is { } attribute && wish.Attributes?.ContainsKey(attribute) == true) ? changed : null;

    private Answer Log(Call call)
    {
        var report = call.Read<Report>();
        var player = PlayerOf(call, report.Qid);
        if (player == null)
        {
            return NoSuchPlayer(report.Qid);
        }

        return Answer.Json(new
        {
            data = (report.Events ?? throw new Refusal(400, "INVALID_PAYLOAD", 10006, "There are no events.")).Select(item =>
            {
                var error = FaultOf(item, report.Environment, player);
                if (error == null)
                {
                    _events.Set(World.NewId(), item, player);
                }

                return error == null ? (object)new { experiment = item.Experiment, success = true } : new { experiment = item.Experiment, success = false, error };
            }).ToList(),
        });
    }

    private string? FaultOf(Event item, string environment, string player)
    {
        if (item.Type is not ("view" or "result"))
        {
            return "NO_EVENT_TYPE";
        }

        if (string.IsNullOrEmpty(item.EventPayload))
        {
            return "MISSING_EVENT_PAYLOAD";
        }

        if (item.EventPayload.Split('.') is not [var name, var variant, var place, var mac])
        {
            return "INVALID_EVENT_PAYLOAD";
        }

        if (mac != Sign($"{name}.{variant}.{place}", player))
        {
            return "INVALID_EVENT_PAYLOAD_MAC";
        }

        return name != Encode(item.Experiment) ? "INVALID_EVENT_PAYLOAD_EXPERIMENT"
            : place != Encode(environment) ? "INVALID_EVENT_PAYLOAD_ENVIRONMENT"
            : null;
    }

    private static string Encode(string text) => Convert.ToHexString(Encoding.UTF8.GetBytes(text));

    private string Sign(string text, string player)
    {
        if (_keys.Find("payload") is not { } key)
        {
            _keys.Set("payload", key = Convert.ToHexString(RandomNumberGenerator.GetBytes(32)));
        }

        return Convert.ToHexString(HMACSHA256.HashData(Convert.FromHexString(key), Encoding.UTF8.GetBytes($"{text}/{player}")));
    }

    /// <summary>A player is known by his session, and the app names one.</summary>
    private string? PlayerOf(Call call, string? named)
    {
        var player = IsFromApp(call.Request) ? named : SignerOf(call.Request) ?? SessionOf(call.Request).Owner;
        return string.IsNullOrEmpty(player) || named != player ? null : player;
    }

    /// <summary>The player in whose name a client has signed; none when it has a session.</summary>
    private string? SignerOf(Request request)
    {
        if (request.Header("Authorization") is not { } header || header.Split(' ') is not ["token", var token] || token.StartsWith("JWT.", StringComparison.Ordinal))
        {
            return null;
        }

        var text = new byte[token.Length];
        if (!Convert.TryFromBase64String(token, text, out var length)
            || Encoding.UTF8.GetString(text, 0, length).Split('|') is not [var signature, "vrel", var player, var app, var expiry]
            || app != request.Header("app-id")
            || signature != SignatureOf($"vrel|{player}|{app}|{expiry}"))
        {
            throw new Refusal(403, "zav.auth.signatureinvalid", 10006, "The signature is wrong.");
        }

        return long.TryParse(expiry, out var end) && end > World.Now.ToUnixTimeSeconds() ? player : throw Refusal.Expired();
    }

    private string SignatureOf(string text) => Convert.ToHexStringLower(HMACSHA256.HashData(
        Encoding.UTF8.GetBytes($"{World.Secret("experiments-secret")}|{World.Secret("experiments-seed")}"), Encoding.UTF8.GetBytes(text)));

    private static Answer NoSuchPlayer(string? named) =>
        Answer.Json(new { error = new { code = "QID_NOT_FOUND", message = $"'{named}' is not the player of this session." } });

    private sealed record Wish(
        string? Qid = null,
        List<Asked>? Assignments = null,
        string Environment = "production",
        bool? IncludeEventPayload = null,
        Dictionary<string, JsonNode?>? Attributes = null,
        bool IncludeGamewideExperiments = false);

    private sealed record Asked(string? Experiment = null);

    private sealed record Report(string? Qid = null, List<Event>? Events = null, string Environment = "production");

    private sealed record Event(string Experiment, string? Type = null, string? EventPayload = null, Dictionary<string, string>? Attributes = null);

    private sealed record Experiment(List<Variant> Variants, bool IsGamewide = false);

    /// <param name="Until">An attribute of the player with which he is no longer given it.</param>
    private sealed record Variant(string Name, JsonObject Variables, int Weight = 1, string? Until = null);
}
