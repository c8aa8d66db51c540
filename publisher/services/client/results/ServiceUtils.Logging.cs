using System.IO.Compression;
using Nexo;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;

namespace Quenza.Qdk.Services.Common;

/// <summary>Helpers for requests to the publisher's services and their responses.</summary>
public static partial class ServiceUtils
{
    /// <summary>
    /// Creates a stream that compresses data into a memory stream. Optimised for speed rather than size. Leaves the memory stream open.
    /// </summary>
    public static GZipStream CreateGzipCompressionStream(MemoryStream memory) =>
        new(memory, CompressionLevel.Fastest, leaveOpen: true);

    /// <summary>Returns the properties of a request for the log, with secrets masked.</summary>
    public static Dictionary<string, object?>? SanitizedLoggableData(WebRequestBase? request) => request == null ? null : new()
    {
        ["Url"] = SecretMask.MaskUrl(request.Url),
        ["Method"] = request.Method.ToString(),
        ["Headers"] = Sanitize(request.Headers),
        ["Body"] = request.Headers.ContainsKey("Content-Encoding")
            ? $"{request.Bytes?.Length ?? 0} bytes"
            : Sanitize(request.Headers.GetValueOrDefault("Content-Type"), request.Text),
    };

    /// <summary>Returns the properties of a response for the log, with secrets masked.</summary>
    public static Dictionary<string, object?>? SanitizedLoggableData(IWebResponse? response) => response == null ? null : new()
    {
        ["Status"] = response.Status,
        ["Headers"] = Sanitize(response.Headers),
        ["Body"] = Sanitize(response.GetHeader("Content-Type"), response.Text),
    };

    /// <summary>Masks the secrets in a JSON object and in all nested objects. Modifies the object itself.</summary>
    public static Dictionary<string, object?>? SanitizedLoggableData(Dictionary<string, object?>? json)
    {
        foreach (var name in json?.Keys.ToArray() ?? [])
        {
            json![name] = SecretMask.IsSecret(name) ? SecretMask.Mask : Sanitize(json[name]);
        }

        return json;
    }

    private static object? Sanitize(object? value)
    {
        switch (value)
        {
            case Dictionary<string, object?> json:
                return SanitizedLoggableData(json);
            case List<object?> list:
                for (var i = 0; i < list.Count; i++)
                {
                    list[i] = Sanitize(list[i]);
                }

                return list;
            case string text when text.StartsWith('{') || text.StartsWith('['):
                return SecretMask.MaskJson(text);
            default:
                return value;
        }
    }

    private static object? Sanitize(string? contentType, string? body) =>
        contentType?.StartsWith("application/json", StringComparison.Ordinal) == true
            ? Sanitize(Json.Deserialize(body))
            : SecretMask.Mask;

    private static Dictionary<string, string>? Sanitize(IReadOnlyDictionary<string, string>? headers) =>
        headers?.ToDictionary(static header => header.Key, static header => SecretMask.MaskValue(header.Key, header.Value));
}
