using System.Collections;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Backend;

/// <summary>
/// JSON options for the naming conventions of the services. A body is rejected if a required member is missing or a non-nullable member is
/// null.
/// </summary>
public static class SerializerOptions
{
    public static readonly JsonSerializerOptions Unchanged = CreateOptions(null);

    /// <summary>Writes member names in snake case, such as "player_id". This is the convention of the publisher's services.</summary>
    public static readonly JsonSerializerOptions SnakeCase = CreateOptions(JsonNamingPolicy.SnakeCaseLower);

    /// <summary>Writes member names in camel case, such as "playerId". This is the convention of the studio's services.</summary>
    public static readonly JsonSerializerOptions CamelCase = CreateOptions(JsonNamingPolicy.CamelCase);

    private static JsonSerializerOptions CreateOptions(JsonNamingPolicy? namingPolicy) => new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        PropertyNamingPolicy = namingPolicy,
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { RejectNullElements } },
    };

    /// <summary>Makes the serializer reject null elements in lists of records, which it would otherwise accept.</summary>
    private static void RejectNullElements(JsonTypeInfo typeInfo)
    {
        // The classes of this assembly are records. Lists of strings and JSON nodes may contain null.
        var isRecordList = typeInfo.ElementType is { IsValueType: false } elementType
            && elementType.Assembly == typeof(SerializerOptions).Assembly;
        if (isRecordList)
        {
            typeInfo.OnDeserialized = RejectNulls;
        }
    }

    private static void RejectNulls(object list)
    {
        var elements = list is IDictionary dictionary ? dictionary.Values : (IEnumerable)list;
        if (elements.Cast<object?>().Contains(null))
        {
            throw new JsonException("A list of records contains null.");
        }
    }
}
