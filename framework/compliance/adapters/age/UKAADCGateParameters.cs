namespace Vrelworks.Framework.Services.Compliance;

/// <summary>How a game wants the age of its players assured. There is nothing to choose while they state it themselves.</summary>
public sealed class UKAADCGateParameters
{
    public static UKAADCGateParameters CreateDefault() => new();
}
