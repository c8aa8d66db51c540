using Nexo;

namespace Outside.Phone;

/// <summary>
/// How a device looks from within: its maker, its model, and the density of its screen, which makes it a phone or a tablet.
/// </summary>
/// <param name="Density">Dots per inch of the device's own screen, not of the window.</param>
public sealed record PhoneProfile(string Manufacturer, string Model, int Density, bool IsTablet)
{
    public static PhoneProfile Phone { get; } = new("Orchado", "Orchado Phone", 420, IsTablet: false);

    public static PhoneProfile Tablet { get; } = new("Orchado", "Orchado Tablet", 240, IsTablet: true);

    /// <summary>A tablet of the maker who has a shop and an advertising id of his own.</summary>
    public static PhoneProfile AmazonTablet { get; } = new("Amazon", "Amazon Tablet", 240, IsTablet: true);

    /// <summary>All of them, the usual one first.</summary>
    public static IReadOnlyList<PhoneProfile> All { get; } = [Phone, Tablet, AmazonTablet];

    public int Width => Screen.Width;

    public int Height => Screen.Height;

    /// <summary>A length that is given in units of 1/160 inch, in pixels.</summary>
    public int PixelsOf(int units) => units * Density / 160;
}
