using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;

namespace Backend;

/// <summary>
/// A request to an operation of a service. Invalid input is rejected when it is read, with a <see cref="ServiceException"/>.
/// </summary>
public sealed class ServiceRequest(Request request, IReadOnlyDictionary<string, string> pathValues, JsonSerializerOptions jsonOptions)
{
    public Request HttpRequest => request;

    /// <summary>The value of a placeholder in the path of the operation, such as "player" for "{player}".</summary>
    public string this[string name] => pathValues[name];

    /// <summary>Returns the value of a placeholder in the path as an integer.</summary>
    public long GetNumber(string name) =>
        long.TryParse(pathValues[name], out var number) ? number : throw ServiceException.Malformed($"'{pathValues[name]}' is not a number.");

    /// <summary>Returns a query parameter, or null if it is missing.</summary>
    public string? GetQuery(string name) => HttpUtility.ParseQueryString(request.Url.Query)[name];

    /// <summary>Parses the JSON body as a record, or as a <see cref="System.Text.Json.Nodes.JsonObject"/> to accept any members.</summary>
    public T ReadBody<T>()
    {
        try
        {
            var body = GetDecompressedBody();
            RejectInvalidStrings(body);
            var value = JsonSerializer.Deserialize<T>(body, jsonOptions) ?? throw ServiceException.Malformed("The body is null.");

            // A JsonObject is parsed when it is first used. Using it here rejects invalid members, such as duplicates.
            _ = (value as JsonObject)?.Count;
            return value;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            throw ServiceException.Malformed(e.Message);
        }
    }

    /// <summary>
    /// Decodes all strings, so that invalid text, such as half a surrogate pair, is rejected before a service uses or stores it.
    /// </summary>
    private static void RejectInvalidStrings(byte[] json)
    {
        var reader = new Utf8JsonReader(json);
        while (reader.Read())
        {
            if (reader.TokenType is JsonTokenType.PropertyName or JsonTokenType.String)
            {
                _ = reader.GetString();
            }
        }
    }

    private byte[] GetDecompressedBody()
    {
        var encoding = request.GetHeader("Content-Encoding");
        if (encoding == null)
        {
            return request.Body;
        }

        try
        {
            if (encoding != "gzip")
            {
                throw new InvalidDataException($"The content encoding '{encoding}' is not supported.");
            }

            return Decompress(request.Body);
        }
        catch (InvalidDataException e)
        {
            throw new ServiceException(400, "zav.decompression.exception", 10005, e.Message);
        }
    }

    /// <summary>Decompresses a body. Stops at the maximum size, because a small compressed body could otherwise exhaust memory.</summary>
    private static byte[] Decompress(byte[] compressed)
    {
        using var source = new GZipStream(new MemoryStream(compressed), CompressionMode.Decompress);
        using var body = new MemoryStream();
        var buffer = new byte[16 << 10];
        while (true)
        {
            var length = source.Read(buffer);
            if (length == 0)
            {
                return body.ToArray();
            }

            body.Write(buffer, 0, length);
            if (body.Length > Request.MaximumBodySize)
            {
                throw new InvalidDataException($"The decompressed body is longer than {Request.MaximumBodySize} bytes.");
            }
        }
    }
}
