namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

public static class UriBuilderExtension
{
    public static void AddQueryComponent(this UriBuilder builder, string key, string value) =>
        builder.AddQueryComponent(new Dictionary<string, string> { [key] = value });

    /// <summary>Appends parameters to the query.</summary>
    public static void AddQueryComponent(this UriBuilder builder, IReadOnlyDictionary<string, string> parameters)
    {
        if (parameters.Count == 0)
        {
            return;
        }

        var addedQuery = NetExtensions.JoinQuery(parameters);
        var hasQuery = builder.Query.Length > 1;
        builder.Query = hasQuery ? $"{builder.Query}&{addedQuery}" : $"?{addedQuery}";
    }

    /// <summary>Returns the URL without the port if it is the default port of the scheme.</summary>
    public static string ToFixedString(this UriBuilder builder)
    {
        if (builder is { Scheme: "https", Port: 443 } or { Scheme: "http", Port: 80 })
        {
            builder.Port = -1;
        }

        return builder.ToString();
    }
}
