namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The game's options for age assurance, which are empty because players state their own age.</summary>
public sealed class UKAADCGateParameters
{
    public static UKAADCGateParameters CreateDefault() => new();
}
