using System.IO.Compression;
using System.Text.Json;
using System.Web;

namespace Backend;

/// <summary>One request as an operation sees it. Whatever is malformed in it is refused when it is read.</summary>
public sealed class Call(Request request, IReadOnlyDictionary<string, string> parts, JsonSerializerOptions form)
{
    public Request Request => request;

    /// <summary>A part of the path by the name that the operation gave it.</summary>
    public string this[string part] => parts[part];

    /// <summary>A whole number in the path.</summary>
    public long Number(string part) => long.TryParse(parts[part], out var number) ? number : throw Refusal.Malformed($"'{parts[part]}' is no number.");

    /// <summary>A value of the query, or none.</summary>
    public string? Query(string name) => HttpUtility.ParseQueryString(request.Address.Query)[name];

    /// <summary>The JSON body as a record, or as a JsonObject where a record would be too strict.</summary>
    public T Read<T>()
    {
        try
        {
            return JsonSerializer.Deserialize<T>(Unpacked(), form) ?? throw Refusal.Malformed("The body is null.");
        }
        catch (JsonException e)
        {
            throw Refusal.Malformed(e.Message);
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
