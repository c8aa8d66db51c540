using System.Collections;
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Core.Net;

/// <summary>Masks secrets in request and response bodies before they are logged.</summary>
internal static class BodyMasker
{
    /// <summary>Masks the secrets in JSON. Returns any other text unchanged.</summary>
    public static string? MaskSecrets(string? body)
    {
        var isJson = body != null && body.AsSpan().TrimStart() is ['{' or '[', ..];
        return isJson ? SecretMask.MaskJson(body!) : body;
    }

    /// <summary>Returns the value of a JSON member for the log. Masks secret values, including secrets nested inside the value.</summary>
    public static object? MaskMember(string name, object? value)
    {
        if (SecretMask.IsSecret(name))
        {
            return SecretMask.Mask;
        }

        return value switch
        {
            string text => MaskSecrets(text),
            IEnumerable collection => MaskSecrets(Json.Serialize(collection)),
            _ => value,
        };
    }
}
