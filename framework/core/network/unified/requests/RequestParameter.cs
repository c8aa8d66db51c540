using System.Collections.Concurrent;
using System.Reflection;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

/// <summary>A property of a request class whose value is sent in the URL or in a header.</summary>
internal sealed class RequestParameter(PropertyInfo property)
{
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    private static readonly ConcurrentDictionary<Type, RequestParameter[]> Known = new();

    public PropertyInfo Property => property;

    public string[] Places { get; } = [.. property.GetCustomAttributes<URIncompleteUrlParameterAttribute>(true).Select(static p => p.Name)];

    public string[] Queries { get; } = [.. property.GetCustomAttributes<URUrlQueryParameterAttribute>(true).Select(static p => p.Name)];

    public string[] Headers { get; } =
    [
        .. property.GetCustomAttributes<URIncompleteUrlParameterAttribute>(true).Where(static p => p.IncludeInHeaders).Select(static p => p.Name),
        .. property.GetCustomAttributes<URUrlQueryParameterAttribute>(true).Where(static p => p.IncludeInHeaders).Select(static p => p.Name),
        .. property.GetCustomAttributes<URHeaderParameterAttribute>(true).Select(static p => p.Name),
    ];

    public static RequestParameter[] Of(Type request) => Known.GetOrAdd(request, static type =>
    [
        .. PropertiesOf(type)
            .Select(static property => new RequestParameter(property))
            .Where(static parameter => parameter.Places.Length + parameter.Queries.Length + parameter.Headers.Length > 0),
    ]);

    /// <summary>Returns all readable properties, including private ones of base classes. Overridden properties are included once.</summary>
    private static IEnumerable<PropertyInfo> PropertiesOf(Type type)
    {
        var properties = new List<PropertyInfo>();
        for (var level = type; level != null; level = level.BaseType)
        {
            properties.AddRange(level.GetProperties(Declared).Where(static property => property.CanRead));
        }

        return properties.DistinctBy(static property => property.GetMethod!.GetBaseDefinition());
    }
}
