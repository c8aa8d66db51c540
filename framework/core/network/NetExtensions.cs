namespace Vrelworks.Framework.Core.Network;

/// <summary>Puts values into addresses. What would end a value is encoded; ordinary ones stay as they are.</summary>
public static class NetExtensions
{
    /// <summary>Appends key=value pairs to the query.</summary>
    public static string AppendQueryParams(this string url, IReadOnlyDictionary<string, string> parameters) =>
        parameters.Count == 0 ? url : $"{url}{(url.Contains('?') ? '&' : '?')}{JoinQuery(parameters)}";

    /// <summary>A value as one part of a path.</summary>
    public static string ToPathValue(this string value) => Encode(value, @"/?#%\");

    /// <summary>A value as it stands in a query.</summary>
    public static string ToQueryValue(this string value) => Encode(value, "&#%+");

    internal static string JoinQuery(IEnumerable<KeyValuePair<string, string>> parameters) =>
        string.Join('&', parameters.Select(static p => $"{p.Key}={p.Value.ToQueryValue()}"));

    private static string Encode(string value, string meant) =>
        value.AsSpan().ContainsAny(meant) ? string.Concat(value.Select(c => meant.Contains(c) ? Uri.HexEscape(c) : $"{c}")) : value;
}
