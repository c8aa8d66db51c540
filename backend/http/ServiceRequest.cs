using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;

namespace Backend;

/// <summary>A request to an operation of a service. Reading invalid input from it throws a <see cref="ServiceException"/>.</summary>
public sealed class ServiceRequest(Request request, IReadOnlyDictionary<string, string> pathValues, JsonSerializerOptions jsonOptions)
{
    private const int DecompressionErrorCode = 10005;
    private const int BufferSize = 16 * 1024;

    public Request HttpRequest => request;

    /// <summary>The value of a placeholder in the path of the operation, such as "player" for "{player}".</summary>
    public string this[string name] => pathValues[name];

    /// <summary>Returns the value of a placeholder in the path as an integer.</summary>
    public long GetNumber(string name)
    {
        var text = pathValues[name];
        return long.TryParse(text, out var number) ? number : throw ServiceException.Malformed($"'{text}' is not a number.");
    }

    /// <summary>Returns a query parameter, or null if it is missing.</summary>
    public string? GetQueryParameter(string name) => HttpUtility.ParseQueryString(request.Url.Query)[name];

    /// <summary>Parses the JSON body as a record, or as a <see cref="System.Text.Json.Nodes.JsonObject"/> to accept any members.</summary>
    public T ReadBody<T>()
    {
        try
        {
            var body = GetDecompressedBody();
            RejectInvalidStrings(body);
            var value = JsonSerializer.Deserialize<T>(body, jsonOptions) ?? throw ServiceException.Malformed("The body is null.");

            // A JsonObject is parsed when it is first used. Using it here rejects duplicate members, except those of nested objects.
            _ = (value as JsonObject)?.Count;
            return value;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            throw ServiceException.Malformed(e.Message);
        }
    }

    /// <summary>
    /// Throws an exception if a string contains invalid text, such as half a surrogate pair, so that services cannot use or store it.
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

        if (encoding != "gzip")
        {
            throw CreateDecompressionError($"The content encoding '{encoding}' is not supported.");
        }

        try
        {
            return Decompress(request.Body);
        }
        catch (InvalidDataException e)
        {
            throw CreateDecompressionError(e.Message);
        }
    }

    private static ServiceException CreateDecompressionError(string message) =>
        new(400, "zav.decompression.exception", DecompressionErrorCode, message);

    /// <summary>Decompresses a body. Stops at the maximum size, because a small compressed body could otherwise exhaust memory.</summary>
    /// <exception cref="InvalidDataException">The body is damaged, or too long when decompressed.</exception>
    private static byte[] Decompress(byte[] compressed)
    {
        using var source = new GZipStream(new MemoryStream(compressed), CompressionMode.Decompress);
        using var body = new MemoryStream();
        var buffer = new byte[BufferSize];
        while (true)
        {
            var readLength = source.Read(buffer);
            if (readLength == 0)
            {
                return body.ToArray();
            }

            body.Write(buffer, 0, readLength);
            if (body.Length > Request.MaximumBodySize)
            {
                throw new InvalidDataException($"The decompressed body is longer than {Request.MaximumBodySize} bytes.");
            }
        }
    }
}
