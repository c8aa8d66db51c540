using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;

namespace Backend;

/// <summary>One request as an operation sees it. Whatever is malformed in it is refused when it is read.</summary>
public sealed class ServiceRequest(Request request, IReadOnlyDictionary<string, string> parts, JsonSerializerOptions form)
{
    public Request Request => request;

    /// <summary>A part of the path by the name that the operation gave it.</summary>
    public string this[string part] => parts[part];

    /// <summary>A whole number in the path.</summary>
    public long Number(string part) => long.TryParse(parts[part], out var number) ? number : throw ServiceException.Malformed($"'{parts[part]}' is no number.");

    /// <summary>A value of the query, or none.</summary>
    public string? Query(string name) => HttpUtility.ParseQueryString(request.Address.Query)[name];

    /// <summary>The JSON body as a record, or as a JsonObject where a record would be too strict.</summary>
    public T Read<T>()
    {
        try
        {
            var body = Unpacked();
            CheckTexts(body);
            var read = JsonSerializer.Deserialize<T>(body, form) ?? throw ServiceException.Malformed("The body is null.");
            _ = (read as JsonObject)?.Count;
            return read;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            throw ServiceException.Malformed(e.Message);
        }
    }

    /// <summary>What is no text, such as half a surrogate pair, would otherwise show only when a service uses or keeps it.</summary>
    private static void CheckTexts(byte[] json)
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

    private byte[] Unpacked()
    {
        if (request.Header("Content-Encoding") is not { } encoding)
        {
            return request.Body;
        }

        try
        {
            using var packed = new GZipStream(new MemoryStream(request.Body), CompressionMode.Decompress);
            using var body = new MemoryStream();
            var piece = new byte[16 << 10];
            while (packed.Read(piece) is var length and > 0)
            {
                body.Write(piece, 0, length);
                if (body.Length > Request.LongestBody)
                {
                    throw new InvalidDataException("The body is too long.");
                }
            }

            return encoding == "gzip" ? body.ToArray() : throw new InvalidDataException($"'{encoding}' is unknown.");
        }
        catch (InvalidDataException e)
        {
            throw new ServiceException(400, "zav.decompression.exception", 10005, e.Message);
        }
    }
}
