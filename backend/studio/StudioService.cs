using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// A service of the studio. Requests and answers prove where they come from by a signature over some of their values and a shared secret,
/// which an answer carries as "header".
/// </summary>
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "Fixed by the clients.")]
public abstract class StudioService(BackendState world) : Service(world)
{
    /// <summary>The time that an answer states and signs.</summary>
    protected long Timestamp => World.Now.ToUnixTimeSeconds();

    protected override JsonSerializerOptions Form => JsonForms.CamelCase;

    public override Response Refuse(ServiceException refusal) => Response.Json(
        new { status = "error", errorCode = refusal.Code, errorMessage = refusal.Message }, refusal.Status);

    /// <summary>The player whom the body names.</summary>
    public override string? OwnerOf(Request request)
    {
        try
        {
            return (string?)(JsonNode.Parse(request.Body) as JsonObject)?["userId"];
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            return null;
        }
    }

    /// <summary>The signature over those values, in their order.</summary>
    protected static string Sign(string secret, params ReadOnlySpan<string> values)
    {
        var text = new StringBuilder();
        foreach (var value in values)
        {
            text.Append(value).Append('-');
        }

        var digits = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text.Append(secret).ToString())));
        return Convert.ToBase64String(Encoding.ASCII.GetBytes(digits));
    }

    /// <summary>Refuses a request that does not bear the signature over those values.</summary>
    protected static void Check(string? signature, string secret, params ReadOnlySpan<string> values)
    {
        if (signature != Sign(secret, values))
        {
            throw new ServiceException(403, "", 10006, "The signature is wrong.");
        }
    }
}
