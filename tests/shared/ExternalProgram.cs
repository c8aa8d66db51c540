using System.Diagnostics;

namespace Nexo.Tests;

/// <summary>Runs programs of the operating system that tests need.</summary>
internal static class ExternalProgram
{
    /// <summary>Runs a program and returns whether it succeeded.</summary>
    public static bool TryRun(string program, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true });
        process!.WaitForExit();
        return process.ExitCode == 0;
    }
}
