using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Reads responses that list rejected items. Throws if a response has an unexpected structure.</summary>
internal static class ResponseReader
{
    public static Dictionary<string, object?> ReadObject(object? json, string responseName) => json as Dictionary<string, object?>
        ?? throw new InvalidDataException($"Unable to parse {responseName} json. Null content");

    /// <summary>Reads an optional list whose items have unique keys.</summary>
    public static IReadOnlyDictionary<TKey, T> ReadList<TKey, T>(
        Dictionary<string, object?> json, string key, Func<object?, T> parseItem, Func<T, TKey> getKey, string responseName)
        where TKey : notnull
    {
        try
        {
            return CollectionsUtil.GetList(json, key, (List<object?>)[]).Select(parseItem).ToDictionary(getKey);
        }
        catch (Exception e)
        {
            throw new InvalidDataException($"Unable to parse {responseName} json. Parsing '{key}[]' key failed. {e.Message}", e);
        }
    }
}
