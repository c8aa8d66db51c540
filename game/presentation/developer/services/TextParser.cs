using System.Collections;
using System.Globalization;

namespace Vrelworks.Orchado;

/// <summary>Converts text that developers enter into values: strings, numbers, times, IDs, and lists and dictionaries of these.</summary>
internal static class TextParser
{
    /// <summary>Returns whether values of this type can be entered as text.</summary>
    public static bool CanParse(Type type) =>
        IsSingleValue(type) || (GetElementTypes(type) is { } elements && elements.All(IsSingleValue));

    /// <summary>Returns the value, or the default value of the type if the text is empty.</summary>
    public static object? Parse(string text, Type type)
    {
        if (text.Length == 0)
        {
            return type.IsValueType ? Activator.CreateInstance(type) : null;
        }

        if (IsSingleValue(type))
        {
            return ParseSingle(text.Trim(), Nullable.GetUnderlyingType(type) ?? type);
        }

        var elements = GetElementTypes(type)!;
        return CreateCollection(type, text.Split(',').Select(
            entry => entry.Split('=', elements.Length, StringSplitOptions.TrimEntries).Zip(elements, ParseSingle).ToArray()));
    }

    /// <summary>Creates a collection of the given type and fills it.</summary>
    /// <param name="entries">The entries, each with one value for a list, or with key and value for a dictionary.</param>
    public static object CreateCollection(Type type, IEnumerable<object?[]> entries)
    {
        var elements = GetElementTypes(type)!;
        if (elements.Length == 2)
        {
            var map = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(elements))!;
            foreach (var entry in entries)
            {
                map[entry[0]!] = entry[1];
            }

            return type.IsInstanceOfType(map) ? map : Activator.CreateInstance(type, map)!;
        }

        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(elements))!;
        foreach (var entry in entries)
        {
            list.Add(entry[0]);
        }

        return type.IsInstanceOfType(list) ? list
            : type.IsArray ? list.GetType().GetMethod("ToArray")!.Invoke(list, null)!
            : Activator.CreateInstance(typeof(HashSet<>).MakeGenericType(elements), list)!;
    }

    /// <summary>Returns the element type of a list, the key and value types of a dictionary, or null for any other type.</summary>
    public static Type[]? GetElementTypes(Type type) =>
        type.IsArray ? [type.GetElementType()!]
        : type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type) ? type.GetGenericArguments()
        : null;

    /// <summary>Returns an example of how to enter a value, or an empty string if any text is valid.</summary>
    public static string GetHint(Type type) => GetElementTypes(type) switch
    {
        [_] => "one, two, three",
        [_, _] => "name=value, name=value",
        _ => (Nullable.GetUnderlyingType(type) ?? type).Name switch
        {
            nameof(String) or nameof(Object) => "",
            nameof(DateTime) => "2026-03-02 09:00",
            _ => "number",
        },
    };

    private static bool IsSingleValue(Type type)
    {
        var plain = Nullable.GetUnderlyingType(type) ?? type;
        return plain == typeof(object) || plain.IsEnum || typeof(IConvertible).IsAssignableFrom(plain) || plain == typeof(TimeSpan) || IsId(plain);
    }

    /// <summary>Returns whether the type is an ID. IDs are structs with a constructor that accepts their text.</summary>
    private static bool IsId(Type type) => type.IsValueType && type.GetConstructor([typeof(string)]) != null;

    private static object? ParseSingle(string text, Type type) =>
        type == typeof(object) ? text
        : type.IsEnum ? Enum.Parse(type, text.Trim(), ignoreCase: true)
        : type == typeof(TimeSpan) ? TimeSpan.Parse(text, CultureInfo.InvariantCulture)
        : IsId(type) ? Activator.CreateInstance(type, text.Trim())
        : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
}
