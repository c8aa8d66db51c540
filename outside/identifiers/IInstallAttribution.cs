namespace Outside.Identifiers;

/// <summary>The platform's way to tell advertisers how good a new player is, without telling them who he is.</summary>
public interface IInstallAttribution
{
    bool IsSupported { get; }

    /// <param name="value">From 0 for an installation to higher ones for what the player does next.</param>
    void UpdateConversionValue(int value);
}
