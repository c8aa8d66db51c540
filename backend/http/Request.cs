namespace Backend;

/// <summary>An HTTP request. Header names are not case-sensitive.</summary>
public sealed record Request(string Method, Uri Url, IReadOnlyDictionary<string, string> Headers, byte[] Body)
{
    /// <summary>The maximum size of a request body in bytes, both compressed and decompressed.</summary>
    public const int MaximumBodySize = 16 << 20;

    /// <summary>Returns the token from a header of the form "Authorization: Bearer TOKEN", or null.</summary>
    public string? GetBearerToken()
    {
        const string Prefix = "Bearer ";
        var header = GetHeader("Authorization");
        return header?.StartsWith(Prefix, StringComparison.Ordinal) == true ? header[Prefix.Length..] : null;
    }

    /// <summary>Returns the value of a header, or null if it is missing.</summary>
    public string? GetHeader(string name) => Headers.GetValueOrDefault(name);
}
