namespace Vrelworks.Framework.Core.Network;

/// <summary>Adds values to URLs. Only characters with a special meaning are encoded.</summary>
public static class NetExtensions
{
    /// <summary>Appends parameters to the query of a URL.</summary>
    public static string AppendQueryParams(this string url, IReadOnlyDictionary<string, string> parameters) =>
        parameters.Count == 0 ? url : $"{url}{(url.Contains('?') ? '&' : '?')}{JoinQuery(parameters)}";

    /// <summary>Encodes a value for use as a segment of a URL path.</summary>
    public static string ToPathValue(this string value) => Encode(value, @"/?#%\");

    /// <summary>Encodes a value for use in a URL query.</summary>
    public static string ToQueryValue(this string value) => Encode(value, "&#%+");

    internal static string JoinQuery(IEnumerable<KeyValuePair<string, string>> parameters) =>
        string.Join('&', parameters.Select(static p => $"{p.Key}={p.Value.ToQueryValue()}"));

    private static string Encode(string value, string meant) =>
        value.AsSpan().ContainsAny(meant) ? string.Concat(value.Select(c => meant.Contains(c) ? Uri.HexEscape(c) : $"{c}")) : value;
}
