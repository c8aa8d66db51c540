namespace Nexo;

public enum BatteryStatus
{
    Unknown,
    Charging,
    Discharging,
    NotCharging,
    Full,
}

/// <summary>The battery of the device.</summary>
/// <param name="Level">The charge from 0 to 1, or a negative number if it is unknown or there is no battery.</param>
public readonly record struct Battery(float Level, BatteryStatus Status);

public enum GraphicsApi
{
    Other,
    Direct3D,
    OpenGL,
    Metal,
    Vulkan,
}

/// <summary>The graphics card that draws the window. Its vendor, name and version are "Unknown" if they cannot be determined.</summary>
/// <param name="VersionText">The version as reported by the driver, such as "OpenGL 4.5".</param>
/// <param name="Megabytes">The dedicated graphics memory, or 0 if it is unknown.</param>
public sealed record GraphicsCard(string Vendor, string Name, GraphicsApi Api, string VersionText, int Megabytes);

/// <summary>The processor of the device.</summary>
/// <param name="Name">The manufacturer and model, or "Unknown".</param>
/// <param name="Megahertz">The maximum clock rate, or 0 if it is unknown.</param>
/// <param name="Count">The number of hardware threads.</param>
public sealed record Processor(string Name, int Megahertz, int Count);

/// <summary>The number of connected displays, and the refresh rate of the display that shows the program.</summary>
/// <param name="RefreshRate">The refresh rate in hertz, or 0 if it is unknown.</param>
public sealed record Displays(int Count, float RefreshRate);

/// <summary>The connected input devices, except keyboards.</summary>
public sealed record Controllers(bool HasMouse, bool HasTouch, IReadOnlyList<string> Joysticks);
