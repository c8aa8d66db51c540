namespace Quenza.Core.Util;

/// <summary>Reads and extends the query strings of URLs. Keys and values are neither encoded nor decoded.</summary>
public static class UriUtils
{
    private static readonly char[] PairSeparators = ['&', ';'];

    /// <summary>Returns the key-value pairs of a URL's query string, or null if the URL is relative or null.</summary>
    public static List<KeyValuePair<string, string>>? GetQueryInfoList(Uri? uri)
    {
        if (uri is not { IsAbsoluteUri: true })
        {
            return null;
        }

        var pairs = new List<KeyValuePair<string, string>>();
        foreach (var pair in uri.Query.Trim('?').Split(PairSeparators, StringSplitOptions.RemoveEmptyEntries))
        {
            var keyAndValue = pair.Split('=', 2, StringSplitOptions.RemoveEmptyEntries);
            if (keyAndValue.Length > 0)
            {
                pairs.Add(KeyValuePair.Create(keyAndValue[0], keyAndValue.Length > 1 ? keyAndValue[1] : ""));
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

        var existingQuery = uri.Query.Length > 1 ? uri.Query + "&" : "?";
        var addedQuery = string.Join('&', pairs.Select(static pair => $"{pair.Key}={pair.Value}"));
        return new UriBuilder(uri) { Query = existingQuery + addedQuery }.Uri;
    }
}
