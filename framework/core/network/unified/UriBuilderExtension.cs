namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

public static class UriBuilderExtension
{
    public static void AddQueryComponent(this UriBuilder builder, string key, string value) =>
        builder.AddQueryComponent(new Dictionary<string, string> { [key] = value });

    /// <summary>Adds key=value pairs behind those that are there.</summary>
    public static void AddQueryComponent(this UriBuilder builder, IReadOnlyDictionary<string, string> parameters)
    {
        if (parameters.Count > 0)
        {
            builder.Query = builder.Query is ['?', .. { Length: > 0 } query]
                ? $"?{query}&{NetExtensions.JoinQuery(parameters)}"
                : $"?{NetExtensions.JoinQuery(parameters)}";
        }
    }

    /// <summary>The address, without the port where it is that of the scheme.</summary>
    public static string ToFixedString(this UriBuilder builder)
    {
        if (builder is { Scheme: "https", Port: 443 } or { Scheme: "http", Port: 80 })
        {
            builder.Port = -1;
        }

        return builder.ToString();
    }
}
