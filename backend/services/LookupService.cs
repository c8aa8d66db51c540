using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Gives out values by namespace, variant and key: to a posted question, or to a signed address that a delivery network can keep.</summary>
internal sealed class LookupService : StudioService
{
    private const string FirstValue = "farm/default/welcome";

    private readonly Records<JsonObject> _values;

    public LookupService(World world)
        : base(world)
    {
        _values = world.Records<JsonObject>("lookup");
        On("POST", "", Ask);
        On("GET", "{namespace}/{key}/{variant}", Deliver);
    }

    private Answer Ask(Call call)
    {
        var (space, variant, key) = call.Read<Question>();
        return Find(call, space, variant, key);
    }

    private Answer Deliver(Call call)
    {
        Check(call.Query("h"), SecretFor(call), call.Query("u") ?? "", call["namespace"], call["key"], call["variant"]);
        return Find(call, call["namespace"], call["variant"], call["key"]);
    }

    private Answer Find(Call call, string space, string variant, string key)
    {
        var id = $"{space}/{variant}/{key}";
        var value = _values.Find(id)
            ?? (id == FirstValue ? new JsonObject { ["greeting"] = "Welcome to the farm." } : null)
            ?? throw new Refusal(404, "", 10000001, $"There is no value '{id}'.");
        var time = Timestamp;
        return Answer.Json(new { status = "ok", responseTimestamp = time, header = Sign(SecretFor(call), $"{time}"), value });
    }

    /// <summary>Players have one secret, all trial environments share another.</summary>
    private string SecretFor(Call call) =>
        World.Secret(call.Request.Address.Host is "lookup.vrelworks.example" or "cdn.lookup.vrelworks.example" ? "lookup-secret" : "lookup-trial-secret");

    private sealed record Question(string Namespace, string VariantKey, string Key);
}
