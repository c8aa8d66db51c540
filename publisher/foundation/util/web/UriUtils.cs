namespace Quenza.Core.Util;

/// <summary>Reads and extends the query strings of URLs. Keys and values are neither encoded nor decoded.</summary>
public static class UriUtils
{
    private static readonly char[] Separators = ['&', ';'];

    /// <summary>Returns the key-value pairs of a URL's query string, or null if the URL is relative or null.</summary>
    public static List<KeyValuePair<string, string>>? GetQueryInfoList(Uri? uri)
    {
        if (uri is not { IsAbsoluteUri: true })
        {
            return null;
        }

        var pairs = new List<KeyValuePair<string, string>>();
        foreach (var piece in uri.Query.Trim('?').Split(Separators, StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = piece.Split('=', 2, StringSplitOptions.RemoveEmptyEntries);
            if (parts.Length > 0)
            {
                pairs.Add(KeyValuePair.Create(parts[0], parts.Length > 1 ? parts[1] : ""));
            }
        }

        return pairs;
    }

    public static Uri? AddQueryInfoList(Uri? uri, IReadOnlyCollection<KeyValuePair<string, string?>>? pairs)
    {
        if (uri == null || pairs is not { Count: > 0 })
        {
            return uri;
        }

        var prefix = uri.Query.Length > 1 ? uri.Query + "&" : "?";
        var addedQuery = string.Join('&', pairs.Select(static pair => $"{pair.Key}={pair.Value}"));
        return new UriBuilder(uri) { Query = prefix + addedQuery }.Uri;
    }
}
