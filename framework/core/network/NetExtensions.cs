namespace Vrelworks.Framework.Core.Network;

public static class NetExtensions
{
    /// <summary>Appends key=value pairs as they are; callers encode what needs it.</summary>
    public static string AppendQueryParams(this string url, IDictionary<string, string> parameters) =>
        parameters.Count == 0 ? url.TrimEnd('&') : $"{url}?{string.Join('&', parameters.Select(static p => $"{p.Key}={p.Value}"))}".TrimEnd('&');
}
