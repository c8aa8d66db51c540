using System.Runtime.InteropServices;

namespace Nexo.Tests;

/// <summary>Detects Wine, under which the tests of the Windows version also run.</summary>
internal static class Wine
{
    /// <summary>Skips the current test under Wine, if Wine has a fault that makes the test fail.</summary>
    public static void SkipTestIfRunning(string fault) => Xunit.Assert.SkipWhen(IsRunning, "Fault of Wine: " + fault);

    private static bool IsRunning =>
        OperatingSystem.IsWindows() && NativeLibrary.TryGetExport(NativeLibrary.Load("ntdll.dll"), "wine_get_version", out _);
}
