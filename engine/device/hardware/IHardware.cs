using System.Globalization;

namespace Nexo;

/// <summary>Provides information about the hardware. Can be called from any thread unless stated otherwise.</summary>
/// <remarks>Some properties take a few milliseconds to read.</remarks>
public interface IHardware
{
    Battery Battery { get; }

    GraphicsCard Graphics { get; }

    Processor Processor { get; }

    /// <summary>The size of the system memory, in megabytes.</summary>
    int MemoryMegabytes { get; }

    Displays Displays { get; }

    Controllers Controllers { get; }

    /// <summary>Returns whether the fonts contain the characters of a language. Must be called on the main thread.</summary>
    bool CanDisplay(CultureInfo language) => Font.GetByName("").CanDisplay(language.NativeName);
}
