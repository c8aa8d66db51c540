namespace Nexo;

public enum BatteryStatus
{
    Unknown,
    Charging,
    Discharging,
    NotCharging,
    Full,
}

/// <param name="Level">From 0 to 1; negative where it is unknown or there is no battery.</param>
public readonly record struct Battery(float Level, BatteryStatus Status);

public enum GraphicsKind
{
    Other,
    Direct3D,
    OpenGL,
    Metal,
    Vulkan,
}

/// <summary>What paints the window. Texts that the system does not tell read "Unknown".</summary>
/// <param name="VersionText">As the driver writes it, such as "OpenGL 4.5".</param>
/// <param name="Megabytes">Its own memory; 0 where it is unknown.</param>
public sealed record GraphicsCard(string Vendor, string Name, GraphicsKind Kind, string VersionText, int Megabytes);

/// <param name="Name">Begins with the maker, or reads "Unknown".</param>
/// <param name="Megahertz">The highest beat; 0 where it is unknown.</param>
/// <param name="Count">How many threads it runs at once.</param>
public sealed record Processor(string Name, int Megahertz, int Count);

/// <param name="RefreshRate">Of the one that shows the program, in hertz; 0 where it is unknown.</param>
public sealed record Displays(int Count, float RefreshRate);

/// <summary>What a player can use to give input, besides keys.</summary>
public sealed record Controllers(bool HasMouse, bool HasTouch, IReadOnlyList<string> Joysticks);
