namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

public static class UriBuilderExtension
{
    public static void AddQueryComponent(this UriBuilder builder, string key, string value) =>
        builder.AddQueryComponent(new Dictionary<string, string> { [key] = value });

    /// <summary>Appends parameters to the query.</summary>
    public static void AddQueryComponent(this UriBuilder builder, IReadOnlyDictionary<string, string> parameters)
    {
        if (parameters.Count > 0)
        {
            builder.Query = builder.Query is ['?', .. { Length: > 0 } query]
                ? $"?{query}&{NetExtensions.JoinQuery(parameters)}"
                : $"?{NetExtensions.JoinQuery(parameters)}";
        }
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
