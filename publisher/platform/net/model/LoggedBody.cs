using System.Collections;
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Core.Net;

/// <summary>Bodies as logs may show them.</summary>
internal static class LoggedBody
{
    /// <summary>JSON with its secrets hidden; any other text as it is.</summary>
    public static string? Of(string? body) =>
        body != null && body.AsSpan().TrimStart() is ['{' or '[', ..] ? SecretMask.MaskJson(body) : body;

    /// <summary>What stands under a name, unless that is secret, and with the secrets inside it hidden.</summary>
    public static object? Member(string name, object? value) => SecretMask.IsSecret(name) ? SecretMask.Mask : value switch
    {
        string text => Of(text),
        IEnumerable part => Of(Json.Serialize(part)),
        _ => value,
    };
}
