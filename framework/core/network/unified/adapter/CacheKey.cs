using System.Text.Json;
using System.Text.Json.Nodes;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>Identifies a cached response. Two requests with equal keys share the same response.</summary>
internal readonly record struct CacheKey(Type Response, URRequestType Type, string Url, string Body)
{
    public CacheKey(Type response, URRequestType type, string url, byte[]? body)
        : this(response, type, url, body is { Length: > 0 } ? GetComparableBody(body) : "")
    {
    }

    /// <summary>Returns the body without its timestamp and signature, because these differ in every request.</summary>
    private static string GetComparableBody(byte[] body)
    {
        try
        {
            if (JsonNode.Parse(body) is JsonObject json)
            {
                json.Remove("requestTimestamp");
                json.Remove("header");
                return json.ToJsonString();
            }
        }
        catch (JsonException)
        {
            // A body that is not JSON is compared as it is.
        }

        return Convert.ToBase64String(body);
    }
}
