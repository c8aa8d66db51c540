using System.Text.Encodings.Web;
using System.Text.Json;

namespace Backend;

/// <summary>How records are named in JSON. What is missing or null where a record allows neither makes the text unreadable.</summary>
public static class JsonForms
{
    public static readonly JsonSerializerOptions AsNamed = Named(null);

    /// <summary>As the publisher's services name things: "player_id".</summary>
    public static readonly JsonSerializerOptions SnakeCase = Named(JsonNamingPolicy.SnakeCaseLower);

    /// <summary>As the studio's services name things: "playerId".</summary>
    public static readonly JsonSerializerOptions CamelCase = Named(JsonNamingPolicy.CamelCase);

    private static JsonSerializerOptions Named(JsonNamingPolicy? names) => new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        PropertyNamingPolicy = names,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };
}
