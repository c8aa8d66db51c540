namespace Vrelworks.Framework.Core.Network;

/// <summary>Adds values to URLs. Only characters with a special meaning are encoded.</summary>
public static class NetExtensions
{
    /// <summary>Appends parameters to the query of a URL.</summary>
    public static string AppendQueryParams(this string url, IReadOnlyDictionary<string, string> parameters)
    {
        if (parameters.Count == 0)
        {
            return url;
        }

        var separator = url.Contains('?') ? '&' : '?';
        return $"{url}{separator}{JoinQuery(parameters)}";
    }

    /// <summary>Encodes a value for use as a segment of a URL path.</summary>
    public static string ToPathValue(this string value) => EscapeReservedCharacters(value, @"/?#%\");

    /// <summary>Encodes a value for use in a URL query.</summary>
    public static string ToQueryValue(this string value) => EscapeReservedCharacters(value, "&#%+");

    internal static string JoinQuery(IEnumerable<KeyValuePair<string, string>> parameters) =>
        string.Join('&', parameters.Select(static p => $"{p.Key}={p.Value.ToQueryValue()}"));

    private static string EscapeReservedCharacters(string value, string reservedCharacters)
    {
        if (!value.AsSpan().ContainsAny(reservedCharacters))
        {
            return value;
        }

        return string.Concat(value.Select(c => reservedCharacters.Contains(c) ? Uri.HexEscape(c) : c.ToString()));
    }
}
