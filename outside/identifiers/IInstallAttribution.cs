namespace Outside.Identifiers;

/// <summary>
/// The platform's anonymous install attribution, which tells advertisers how valuable a new player is without identifying them.
/// </summary>
public interface IInstallAttribution
{
    bool IsSupported { get; }

    /// <param name="value">0 for an installation, and higher values for the player's later actions.</param>
    void UpdateConversionValue(int value);
}
