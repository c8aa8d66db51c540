using System.Globalization;
using System.Runtime.CompilerServices;

namespace Nexo.Tests;

/// <summary>Tests write numbers as the program does, whatever language the machine speaks.</summary>
internal static class ProgramCulture
{
    [ModuleInitializer]
    internal static void Choose() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
}
