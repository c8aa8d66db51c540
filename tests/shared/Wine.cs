using System.Runtime.InteropServices;

namespace Nexo.Tests;

/// <summary>Programs for Windows are also tried under Wine, which does not do everything that a Windows does.</summary>
internal static class Wine
{
    /// <summary>Leaves out a test that fails by Wine's own fault.</summary>
    public static void SkipHere(string fault) => Xunit.Assert.SkipWhen(IsHere, "Wine's own fault: " + fault);

    private static bool IsHere => OperatingSystem.IsWindows() && NativeLibrary.TryGetExport(NativeLibrary.Load("ntdll.dll"), "wine_get_version", out _);
}
