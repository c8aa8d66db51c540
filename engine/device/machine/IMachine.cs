using System.Globalization;

namespace Nexo;

/// <summary>What the machine around the program is made of. Hosts answer from any thread; some answers take a few milliseconds.</summary>
public interface IMachine
{
    Battery Battery { get; }

    GraphicsCard Graphics { get; }

    Processor Processor { get; }

    /// <summary>All that programs can share.</summary>
    int MemoryMegabytes { get; }

    Displays Displays { get; }

    Controllers Controllers { get; }

    /// <summary>Whether it has the letters of a language. Main thread only.</summary>
    bool CanWrite(CultureInfo language) => Font.Named("").HasLetters(language.NativeName);
}
