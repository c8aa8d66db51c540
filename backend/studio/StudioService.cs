using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>A service of the studio. Many requests and responses are signed with a secret that is shared with the clients.</summary>
/// <remarks>The signature covers only some of the values. In JSON, it is the member "header".</remarks>
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "The clients require this algorithm.")]
public abstract class StudioService(BackendState state) : Service(state)
{
    /// <summary>The current time in seconds since 1970, as it is sent in responses.</summary>
    protected long Timestamp => State.Now.ToUnixTimeSeconds();

    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    public override Response CreateErrorResponse(ServiceException exception) => Response.Json(
        new { status = "error", errorCode = exception.Code, errorMessage = exception.Message }, exception.Status);

    /// <summary>Returns the player's ID from the member "userId" of the request body, or null if it is missing.</summary>
    public override string? FindPlayerId(Request request)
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

    /// <summary>Returns the signature of the given values. The same values in another order have a different signature.</summary>
    protected static string Sign(string secret, params ReadOnlySpan<string> values)
    {
        var text = new StringBuilder();
        foreach (var value in values)
        {
            text.Append(value).Append('-');
        }

        var hash = MD5.HashData(Encoding.UTF8.GetBytes(text.Append(secret).ToString()));
        return Convert.ToBase64String(Encoding.ASCII.GetBytes(Convert.ToHexStringLower(hash)));
    }

    /// <summary>Throws a <see cref="ServiceException"/> if the signature does not match the given values.</summary>
    protected static void CheckSignature(string? signature, string secret, params ReadOnlySpan<string> values)
    {
        if (signature != Sign(secret, values))
        {
            throw ServiceException.AccessDenied("The signature is wrong.");
        }
    }
}
