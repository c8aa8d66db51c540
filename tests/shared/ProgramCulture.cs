using System.Globalization;
using System.Runtime.CompilerServices;

namespace Nexo.Tests;

/// <summary>Makes all tests format numbers in the invariant culture, as the program does.</summary>
internal static class ProgramCulture
{
    [ModuleInitializer]
    internal static void UseInvariantCulture()
    {
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
    }
}
