namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The player's location, as upper-case country and region codes. The default value means that the location is unknown.</summary>
public readonly record struct LocationData(string? CountryCode, string? Region)
{
    public bool IsNotEmpty { get; init; } = true;
}
