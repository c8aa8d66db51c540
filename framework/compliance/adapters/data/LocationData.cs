namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Where the player is, in upper-case letters. A default value is no place.</summary>
public readonly record struct LocationData(string? CountryCode, string? Region)
{
    public bool IsNotEmpty { get; init; } = true;
}
