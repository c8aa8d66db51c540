using System.Collections;
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Core.Net;

/// <summary>Masks secrets in the bodies of requests and responses before they are logged.</summary>
internal static class LoggedBody
{
    /// <summary>Masks the secrets in JSON. Returns any other text unchanged.</summary>
    public static string? MaskSecrets(string? body)
    {
        var isJson = body != null && body.AsSpan().TrimStart() is ['{' or '[', ..];
        return isJson ? SecretMask.MaskJson(body!) : body;
    }

    /// <summary>Returns the value of a JSON member for the log. A secret value is masked, and so are secrets inside the value.</summary>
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
