using System.Collections;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Backend;

/// <summary>
/// JSON options for the naming conventions of the services. A body is rejected if a required member is missing or a non-nullable member is null.
/// </summary>
public static class JsonForms
{
    public static readonly JsonSerializerOptions AsNamed = Named(null);

    /// <summary>The publisher's convention: "player_id".</summary>
    public static readonly JsonSerializerOptions SnakeCase = Named(JsonNamingPolicy.SnakeCaseLower);

    /// <summary>The studio's convention: "playerId".</summary>
    public static readonly JsonSerializerOptions CamelCase = Named(JsonNamingPolicy.CamelCase);

    private static JsonSerializerOptions Named(JsonNamingPolicy? names) => new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        PropertyNamingPolicy = names,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { RefuseGaps } },
    };

    /// <summary>Rejects null elements in lists of records, which the serializer would accept.</summary>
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
