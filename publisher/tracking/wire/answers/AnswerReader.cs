using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Reads answers that list what was refused, and throws when they do not fit.</summary>
internal static class AnswerReader
{
    public static Dictionary<string, object?> ReadObject(object? json, string name) => json as Dictionary<string, object?>
        ?? throw new InvalidDataException($"Unable to parse {name} json. Null content");

    /// <summary>Reads a list that may be missing and names nothing twice.</summary>
    public static IReadOnlyDictionary<TKey, T> ReadList<TKey, T>(
        Dictionary<string, object?> json, string key, Func<object?, T> read, Func<T, TKey> getKey, string name)
        where TKey : notnull
    {
        try
        {
            return CollectionsUtil.GetList(json, key, (List<object?>)[]).Select(read).ToDictionary(getKey);
        }
        catch (Exception e)
        {
            throw new InvalidDataException($"Unable to parse {name} json. Parsing '{key}[]' key failed. {e.Message}", e);
        }
    }
}
