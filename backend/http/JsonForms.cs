using System.Collections;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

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
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { RefuseGaps } },
    };

    /// <summary>The serializer itself lets null stand among the records of a list.</summary>
    private static void RefuseGaps(JsonTypeInfo type)
    {
        if (type.ElementType is { IsValueType: false } record && record.Assembly == typeof(JsonForms).Assembly)
        {
            type.OnDeserialized = static list =>
            {
                if ((list is IDictionary map ? map.Values : (IEnumerable)list).Cast<object?>().Contains(null))
                {
                    throw new JsonException("There is a null among the records of a list.");
                }
            };
        }
    }
}
