using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Web;

namespace Backend;

/// <summary>A request to an operation of a service. Invalid input is rejected when it is read, with a <see cref="Refusal"/>.</summary>
public sealed class Call(Request request, IReadOnlyDictionary<string, string> parts, JsonSerializerOptions form)
{
    public Request Request => request;

    /// <summary>The value of a placeholder in the path of the operation, such as "player" for "{player}".</summary>
    public string this[string part] => parts[part];

    /// <summary>Returns the value of a placeholder in the path as an integer.</summary>
    public long Number(string part) => long.TryParse(parts[part], out var number) ? number : throw Refusal.Malformed($"'{parts[part]}' is no number.");

    /// <summary>Returns a query parameter, or null if it is missing.</summary>
    public string? Query(string name) => HttpUtility.ParseQueryString(request.Address.Query)[name];

    /// <summary>Parses the JSON body as a record, or as a <see cref="System.Text.Json.Nodes.JsonObject"/> to accept any members.</summary>
    public T Read<T>()
    {
        try
        {
            var body = Unpacked();
            CheckTexts(body);
            var read = JsonSerializer.Deserialize<T>(body, form) ?? throw Refusal.Malformed("The body is null.");
            _ = (read as JsonObject)?.Count;
            return read;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            throw Refusal.Malformed(e.Message);
        }
    }

    /// <summary>Decodes all strings, so that invalid text, such as half a surrogate pair, is rejected before a service uses or stores it.</summary>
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
            throw new Refusal(400, "zav.decompression.exception", 10005, e.Message);
        }
    }
}
