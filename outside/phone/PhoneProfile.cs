using Nexo;

namespace Outside.Phone;

/// <summary>The simulated device: its manufacturer, its model and its screen.</summary>
/// <param name="Density">The density of the device's own screen in dots per inch. It does not depend on the window.</param>
public sealed record PhoneProfile(string Manufacturer, string Model, int Density, bool IsTablet)
{
    public static PhoneProfile Phone { get; } = new("Orchado", "Orchado Phone", 420, IsTablet: false);

    public static PhoneProfile Tablet { get; } = new("Orchado", "Orchado Tablet", 240, IsTablet: true);

    /// <summary>A tablet whose manufacturer has its own app store and advertising ID.</summary>
    public static PhoneProfile AmazonTablet { get; } = new("Amazon", "Amazon Tablet", 240, IsTablet: true);

    /// <summary>The devices that can be simulated, starting with the default.</summary>
    public static IReadOnlyList<PhoneProfile> All { get; } = [Phone, Tablet, AmazonTablet];

    public int Width => Screen.Width;

    public int Height => Screen.Height;

    /// <summary>Converts a length from density-independent units (1/160 inch) to pixels.</summary>
    public int ToPixels(int units) => units * Density / 160;
}
