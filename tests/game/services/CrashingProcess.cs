using System.Diagnostics;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Runs explicit tests of this program in separate processes, which kill themselves.</summary>
internal static class CrashingProcess
{
    private const string Variable = "ORCHADO_DYING_PROCESS";
    private static readonly TimeSpan Timeout = TimeSpan.FromMinutes(3);

    /// <summary>
    /// The moment at which this process must kill itself, and the folder in which its game is saved. Null in other processes.
    /// </summary>
    public static (string Moment, string Folder)? CurrentCrash
    {
        get
        {
            var values = Environment.GetEnvironmentVariable(Variable)?.Split('|');
            return values is [var moment, var folder] ? (moment, folder) : null;
        }
    }

    /// <summary>
    /// Runs a test in several processes at the same time. Each process kills itself at one of the given moments. Returns the folders in
    /// which the games were saved, and deletes each folder when the next one is requested.
    /// </summary>
    public static IEnumerable<(string Moment, string Folder)> RunAll(Action test, IEnumerable<string> moments)
    {
        foreach (var (moment, folder, process) in moments.Select(moment => Start(test, moment)).ToList())
        {
            Assert.True(process.WaitForExit(Timeout), $"{moment}: the process did not exit in time.");
            Assert.True(process.ExitCode is not (0 or 1), $"{moment}: the process ended without a crash.");
            process.Dispose();
            yield return (moment, folder);
            Directory.Delete(folder, recursive: true);
        }
    }

    private static (string Moment, string Folder, Process Process) Start(Action test, string moment)
    {
        var folder = Directory.CreateTempSubdirectory("farm-").FullName;
        var testName = $"{test.Method.DeclaringType!.FullName}.{test.Method.Name}";
        var start = new ProcessStartInfo(Environment.ProcessPath!, ["-method", testName, "-explicit", "only"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,

            // Optimised code is not worth its compilation time in such a short process.
            Environment = { [Variable] = $"{moment}|{folder}", ["DOTNET_TieredCompilation"] = "1" },
        };
        var process = Process.Start(start)!;
        process.OutputDataReceived += static (_, _) => { };
        process.ErrorDataReceived += static (_, _) => { };
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        return (moment, folder, process);
    }
}
