/*
 * Finds by reflection which properties of a request class carry URL, query or header attributes,
 * and under which names. GetAll walks the class and its base classes, keeps the properties with at
 * least one name and stores the result per type, so the reflection is not repeated for each
 * request.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;

/// <summary>A property of a request class whose value is sent in the URL or in a header.</summary>
internal sealed class RequestParameter(PropertyInfo property)
{
    private const BindingFlags DeclaredMembers =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, RequestParameter[]> ParametersByType = new();

    public PropertyInfo Property => property;

    public string[] UrlPlaceholders { get; } = [.. property.GetCustomAttributes<URIncompleteUrlParameterAttribute>(true).Select(static p => p.Name)];

    public string[] QueryNames { get; } = [.. property.GetCustomAttributes<URUrlQueryParameterAttribute>(true).Select(static p => p.Name)];

    public string[] HeaderNames { get; } =
    [
        .. property.GetCustomAttributes<URIncompleteUrlParameterAttribute>(true).Where(static p => p.IncludeInHeaders).Select(static p => p.Name),
        .. property.GetCustomAttributes<URUrlQueryParameterAttribute>(true).Where(static p => p.IncludeInHeaders).Select(static p => p.Name),
        .. property.GetCustomAttributes<URHeaderParameterAttribute>(true).Select(static p => p.Name),
    ];

    /// <summary>
    /// Callers that ask for the same type receive the same array, so they must not change it.
    /// </summary>
    public static RequestParameter[] GetAll(Type requestType) => ParametersByType.GetOrAdd(requestType, static type =>
    [
        .. GetReadableProperties(type)
            .Select(static property => new RequestParameter(property))
            .Where(static parameter => parameter.UrlPlaceholders.Length + parameter.QueryNames.Length + parameter.HeaderNames.Length > 0),
    ]);

    /// <summary>Returns all readable properties, including private ones of base classes. Overridden properties are included once.</summary>
    private static IEnumerable<PropertyInfo> GetReadableProperties(Type type)
    {
        var properties = new List<PropertyInfo>();
        for (var declaringType = type; declaringType != null; declaringType = declaringType.BaseType)
        {
            // Reflection on a derived type does not return the private members of its base
            // classes, so each level is asked for its own.
            properties.AddRange(declaringType.GetProperties(DeclaredMembers).Where(static property => property.CanRead));
        }

        // An override and the property it overrides have the same base definition. The list starts
        // at the most derived class, so the override is the one kept. A property hidden with "new"
        // has its own definition, so both stay.
        return properties.DistinctBy(static property => property.GetMethod!.GetBaseDefinition());
    }
}
