using System.Text.Json.Nodes;

namespace Backend;

/// <summary>Provides games with values that developers have stored, such as texts.</summary>
/// <remarks>
/// Each value has a namespace, a key and a variant. Games send a POST request, or a signed GET request that a CDN can cache.
/// </remarks>
internal sealed class LookupService : StudioService
{
    private const string DefaultValueId = "farm/default/welcome";
    private const int ValueNotFoundCode = 10000001;

    private readonly Records<JsonObject> _values;

    public LookupService(BackendState state)
        : base(state)
    {
        _values = state.Records<JsonObject>("lookup");
        AddOperation("POST", "", HandlePost);
        AddOperation("GET", "{namespace}/{key}/{variant}", HandleSignedGet);
    }

    private Response HandlePost(ServiceRequest request)
    {
        var (valueNamespace, variant, key) = request.ReadBody<LookupRequest>();
        return CreateResponse(request, valueNamespace, variant, key);
    }

    private Response HandleSignedGet(ServiceRequest request)
    {
        var valueNamespace = request["namespace"];
        var key = request["key"];
        var variant = request["variant"];
        var signature = request.GetQueryParameter("h");
        var userId = request.GetQueryParameter("u") ?? "";
        CheckSignature(signature, GetSecret(request), userId, valueNamespace, key, variant);
        return CreateResponse(request, valueNamespace, variant, key);
    }

    private Response CreateResponse(ServiceRequest request, string valueNamespace, string variant, string key)
    {
        var id = $"{valueNamespace}/{variant}/{key}";
        var value = _values.Find(id);
        if (value == null && id == DefaultValueId)
        {
            value = new JsonObject { ["greeting"] = "Welcome to the farm." };
        }

        if (value == null)
        {
            throw new ServiceException(404, "", ValueNotFoundCode, $"There is no value '{id}'.");
        }

        var timestamp = Timestamp;
        return Response.Json(new { status = "ok", responseTimestamp = timestamp, header = Sign(GetSecret(request), $"{timestamp}"), value });
    }

    /// <summary>
    /// Returns the secret of the environment. Production has its own secret, and all test environments share another one.
    /// </summary>
    private string GetSecret(ServiceRequest request)
    {
        var isProduction = request.HttpRequest.Url.Host is "lookup.vrelworks.example" or "cdn.lookup.vrelworks.example";
        return State.GetSecret(isProduction ? "lookup-secret" : "lookup-trial-secret");
    }

    private sealed record LookupRequest(string Namespace, string VariantKey, string Key);
}
