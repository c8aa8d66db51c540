namespace Backend;

/// <summary>What a client asks. Names of headers are found without regard to case.</summary>
public sealed record Request(string Method, Uri Address, IReadOnlyDictionary<string, string> Headers, byte[] Body)
{
    /// <summary>More bytes are refused, packed or not.</summary>
    public const int LongestBody = 16 << 20;

    /// <summary>The header's value, or none.</summary>
    public string? Header(string name) => Headers.GetValueOrDefault(name);
}
