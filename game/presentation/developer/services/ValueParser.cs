using System.Collections;
using System.Globalization;

namespace Vrelworks.Orchado;

/// <summary>Converts text that developers enter into values: strings, numbers, times, IDs, and lists and dictionaries of these.</summary>
internal static class ValueParser
{
    /// <summary>Returns whether values of this type can be entered as text.</summary>
    public static bool CanParse(Type type) =>
        IsSingleValue(type) || (GetElementTypes(type) is { } elementTypes && elementTypes.All(IsSingleValue));

    /// <summary>Converts text to a value of the given type. Returns the type's default value if the text is empty.</summary>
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

        var elementTypes = GetElementTypes(type)!;
        return CreateCollection(type, text.Split(',').Select(ParseEntry));

        // An entry of a list is "value", and an entry of a dictionary is "key=value".
        object?[] ParseEntry(string entry)
        {
            var parts = entry.Split('=', elementTypes.Length, StringSplitOptions.TrimEntries);
            if (parts.Length < elementTypes.Length)
            {
                throw new FormatException($"'{entry.Trim()}' has no value. Enter 'name=value' instead.");
            }

            return [.. parts.Zip(elementTypes, ParseSingle)];
        }
    }

    /// <summary>Creates a list, array or dictionary of the given type and adds the entries.</summary>
    /// <param name="entries">The entries, each with one value for a list, or with key and value for a dictionary.</param>
    public static object CreateCollection(Type type, IEnumerable<object?[]> entries)
    {
        var elementTypes = GetElementTypes(type)!;
        return elementTypes.Length == 2 ? CreateDictionary(type, elementTypes, entries) : CreateList(type, elementTypes[0], entries);
    }

    /// <summary>Returns the element type of a list, the key and value types of a dictionary, or null for any other type.</summary>
    public static Type[]? GetElementTypes(Type type)
    {
        if (type.IsArray)
        {
            return [type.GetElementType()!];
        }

        var isCollection = type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type);
        return isCollection ? type.GetGenericArguments() : null;
    }

    /// <summary>Returns an example of how to enter a value, or an empty string if any text is valid.</summary>
    public static string GetHint(Type type) => GetElementTypes(type) switch
    {
        [_] => "one, two, three",
        [_, _] => "name=value, name=value",
        _ => GetSingleHint(Nullable.GetUnderlyingType(type) ?? type),
    };

    /// <summary>Returns whether the type is an ID. IDs are structs with a constructor that accepts a string.</summary>
    public static bool IsId(Type type) => type.IsValueType && type.GetConstructor([typeof(string)]) != null;

    private static string GetSingleHint(Type type)
    {
        if (type == typeof(string) || type == typeof(object))
        {
            return "";
        }

        return type == typeof(DateTime) ? "2026-03-02 09:00" : "number";
    }

    /// <summary>Creates a dictionary. Each entry contains a key and a value.</summary>
    private static object CreateDictionary(Type type, Type[] elementTypes, IEnumerable<object?[]> entries)
    {
        var dictionary = (IDictionary)Activator.CreateInstance(typeof(Dictionary<,>).MakeGenericType(elementTypes))!;
        foreach (var entry in entries)
        {
            var key = entry[0]!;
            dictionary[key] = entry[1];
        }

        // Dictionaries of other types are created as copies.
        return type.IsInstanceOfType(dictionary) ? dictionary : Activator.CreateInstance(type, dictionary)!;
    }

    /// <summary>Creates an array, a list or a set. Each entry contains a single value.</summary>
    private static object CreateList(Type type, Type elementType, IEnumerable<object?[]> entries)
    {
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(elementType))!;
        foreach (var entry in entries)
        {
            list.Add(entry[0]);
        }

        if (type.IsInstanceOfType(list))
        {
            return list;
        }

        return type.IsArray
            ? list.GetType().GetMethod("ToArray")!.Invoke(list, null)!
            : Activator.CreateInstance(typeof(HashSet<>).MakeGenericType(elementType), list)!;
    }

    private static bool IsSingleValue(Type type)
    {
        var valueType = Nullable.GetUnderlyingType(type) ?? type;
        return valueType == typeof(object)
            || valueType == typeof(TimeSpan)
            || valueType.IsEnum
            || typeof(IConvertible).IsAssignableFrom(valueType)
            || IsId(valueType);
    }

    private static object? ParseSingle(string text, Type type)
    {
        if (type == typeof(object))
        {
            return text;
        }

        if (type.IsEnum)
        {
            return Enum.Parse(type, text, ignoreCase: true);
        }

        if (type == typeof(TimeSpan))
        {
            return TimeSpan.Parse(text, CultureInfo.InvariantCulture);
        }

        return IsId(type) ? Activator.CreateInstance(type, text) : Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
    }
}
