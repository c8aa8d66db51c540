using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using Xunit;

namespace Nexo.Tests.Services;

/// <summary>Kills a process while it saves preferences, and checks what it has stored.</summary>
/// <remarks>The process is this test program. An environment variable makes it write instead of running tests.</remarks>
public sealed class KilledWriterTests : IDisposable
{
    private const string FolderVariable = "KILLED_WRITER_FOLDER";
    private readonly string _folder = Directory.CreateTempSubdirectory("killed-").FullName;

    private static string ProgramPath =>
        Path.ChangeExtension(typeof(KilledWriterTests).Assembly.Location, OperatingSystem.IsWindows() ? ".exe" : null)!;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void PreferencesKeepTheLastSaveWheneverTheProcessIsKilled()
    {
        var random = new Random(7);
        for (var i = 0; i < 10; i++)
        {
            var delay = TimeSpan.FromMilliseconds(random.Next(60));
            var lastReportedRound = WriteUntilKilled(delay, new ProcessStartInfo(ProgramPath));

            // The process may have been killed after saving the next round, but before reporting it.
            using var host = new HeadlessHost(dataFolder: _folder);
            var storedRound = Preferences.GetInt("round");
            Assert.InRange(storedRound, lastReportedRound, lastReportedRound + 1);
            Assert.Equal(CreateRecord(storedRound), Preferences.GetText("record"));
        }
    }

    /// <summary>The test simulates a full disk by limiting the file size.</summary>
    [Fact]
    public void PreferencesAreSavedInReservedSpaceWhenTheDiskIsFull()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "A shell sets the limit.");
        const int MaxFileSize = 2_000_000;
        var start = new ProcessStartInfo("bash", ["-c", $"trap '' XFSZ; ulimit -f {MaxFileSize / 1024}; exec \"$0\"", ProgramPath]);

        // If this option were enabled, the runtime would need a huge in-memory file, which the limit does not allow.
        start.Environment["DOTNET_EnableWriteXorExecute"] = "0";

        // Together, these saves are three times as large as the file may become.
        var minSaveCount = 3 * MaxFileSize / CreateRecord(10).Length;
        var lastReportedRound = WriteUntilKilled(TimeSpan.FromSeconds(60), start, minSaveCount);
        Assert.True(lastReportedRound >= minSaveCount, $"Only {lastReportedRound} of {minSaveCount} saves succeeded.");

        using var host = new HeadlessHost(dataFolder: _folder);
        var storedRound = Preferences.GetInt("round");
        Assert.Equal(CreateRecord(storedRound), Preferences.GetText("record"));
        Assert.InRange(storedRound, lastReportedRound, lastReportedRound + 1);
    }

    /// <summary>Starts a process that saves preferences in numbered rounds, and kills it.</summary>
    /// <param name="delay">How long to wait before killing the process.</param>
    /// <param name="start">How to start the process.</param>
    /// <param name="maxSaveCount">The number of saves after which the process is killed without waiting any longer.</param>
    /// <returns>The number of the last round that the process reported as saved.</returns>
    private int WriteUntilKilled(TimeSpan delay, ProcessStartInfo start, int maxSaveCount = int.MaxValue)
    {
        start.RedirectStandardOutput = true;
        start.Environment[FolderVariable] = _folder;

        // Fast compilation is enough for a process that is killed soon.
        start.Environment["DOTNET_TieredCompilation"] = "1";
        using var writer = Process.Start(start)!;
        var lastReportedRound = writer.StandardOutput.ReadLine();

        using var skipDelay = new CancellationTokenSource();
        var killTask = Task.Delay(delay, skipDelay.Token).ContinueWith(_ => writer.Kill(), TaskScheduler.Default);
        var remainingSaveCount = maxSaveCount;
        while (writer.StandardOutput.ReadLine() is { } line)
        {
            lastReportedRound = line;
            remainingSaveCount--;
            if (remainingSaveCount <= 0)
            {
                skipDelay.Cancel();
            }
        }

        killTask.Wait();
        writer.WaitForExit();
        return int.Parse(lastReportedRound!, CultureInfo.InvariantCulture);
    }

    private static string CreateRecord(int round) => string.Join(',', Enumerable.Repeat(round, 60_000));

    /// <summary>Saves preferences until the process is killed, if the environment variable is set.</summary>
    [ModuleInitializer]
    internal static void WriteIfRequested()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { } folder)
        {
            return;
        }

        using var host = new HeadlessHost(dataFolder: folder);
        for (var round = Preferences.GetInt("round") + 1; ; round++)
        {
            Preferences.SetInt("round", round);
            Preferences.SetText("record", CreateRecord(round));
            if (Preferences.SaveSoon())
            {
                Console.Out.WriteLine(round);
            }
        }
    }
}
