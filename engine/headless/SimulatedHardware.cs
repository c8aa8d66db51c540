using System.Globalization;

namespace Nexo;

/// <summary>Simulated hardware for the headless host. All values are constant unless a test changes them.</summary>
public sealed class SimulatedHardware : IHardware
{
    public Battery Battery { get; set; } = new(0.8f, BatteryStatus.Discharging);

    public GraphicsCard Graphics { get; set; } = new("Nexo", "Bitmap", GraphicsApi.Other, "Bitmap 1.0", 0);

    public Processor Processor { get; set; } = new("Nexo Headless", 2000, 4);

    public int MemoryMegabytes { get; set; } = 8192;

    public Displays Displays { get; set; } = new(1, 60);

    public Controllers Controllers { get; set; } = new(HasMouse: true, HasTouch: true, []);

    /// <summary>Whether the fonts contain the characters of every language.</summary>
    public bool CanDisplayLanguages { get; set; } = true;

    public bool CanDisplay(CultureInfo language) => CanDisplayLanguages;
}
