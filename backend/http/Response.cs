using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>An HTTP response.</summary>
public sealed record Response(int Status, byte[] Body)
{
    public Dictionary<string, string> Headers { get; init; } = [];

    /// <summary>Creates a JSON response. Member names are written exactly as they are in the code.</summary>
    public static Response Json(object? value, int status = 200) =>
        new(status, JsonSerializer.SerializeToUtf8Bytes(value, SerializerOptions.Unchanged))
        {
            Headers = { ["Content-Type"] = "application/json; charset=utf-8" },
        };

    public static Response Text(string text, int status = 200) => new(status, Encoding.UTF8.GetBytes(text))
    {
        Headers = { ["Content-Type"] = "text/plain; charset=utf-8" },
    };
}
