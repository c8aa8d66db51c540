using System.Text.Json;
using System.Text.Json.Nodes;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>What two requests have in common that get the same answer.</summary>
internal readonly record struct CacheKey(Type Response, URRequestType Type, string Url, string Body)
{
    public CacheKey(Type response, URRequestType type, string url, byte[]? body)
        : this(response, type, url, body is { Length: > 0 } ? Identify(body) : "")
    {
    }

    /// <summary>The body without its time and its signature, which differ each time.</summary>
    private static string Identify(byte[] body)
    {
        try
        {
            if (JsonNode.Parse(body) is JsonObject record)
            {
                record.Remove("requestTimestamp");
                record.Remove("header");
                return record.ToJsonString();
            }
        }
        catch (JsonException)
        {
            // Any other body counts as it is.
        }

        return Convert.ToBase64String(body);
    }
}
