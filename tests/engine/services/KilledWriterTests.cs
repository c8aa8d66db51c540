using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using Xunit;

namespace Nexo.Tests.Services;

/// <summary>Kills a real process while it saves. The process is this test program, told by its environment to write instead of testing.</summary>
public sealed class KilledWriterTests : IDisposable
{
    private const string FolderVariable = "KILLED_WRITER_FOLDER";
    private readonly string _folder = Directory.CreateTempSubdirectory("killed-").FullName;

    private static string Program => Path.ChangeExtension(typeof(KilledWriterTests).Assembly.Location, OperatingSystem.IsWindows() ? ".exe" : null)!;

    public void Dispose() => Directory.Delete(_folder, true);

    [Fact]
    public void StartsWithTheLastSavedStateWheneverTheProcessWasKilled()
    {
        var moments = new Random(7);
        for (var i = 0; i < 10; i++)
        {
            var saved = WriteUntilKilled(TimeSpan.FromMilliseconds(moments.Next(60)), new ProcessStartInfo(Program));

            using var host = new HeadlessHost(dataFolder: _folder);
            var round = Preferences.GetInt("round");
            Assert.InRange(round, saved, saved + 1);
            Assert.Equal(Record(round), Preferences.GetText("record"));
        }
    }

    /// <summary>A limit on the size of files refuses a save as a full disk does.</summary>
    [Fact]
    public void GoesOnSavingInItsOwnRoomWhenTheDiskIsFull()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "The limit is set by a shell.");
        const int limit = 2_000_000;
        var start = new ProcessStartInfo("bash", ["-c", $"trap '' XFSZ; ulimit -f {limit / 1024}; exec \"$0\"", Program]);
        start.Environment["DOTNET_EnableWriteXorExecute"] = "0"; // This wants a huge file in memory.
        var enough = 3 * limit / Record(10).Length;
        var saved = WriteUntilKilled(TimeSpan.FromSeconds(60), start, enough);
        Assert.True(saved >= enough, $"Only {saved} saves were taken.");
        using var host = new HeadlessHost(dataFolder: _folder);
        Assert.Equal(Record(Preferences.GetInt("round")), Preferences.GetText("record"));
        Assert.InRange(Preferences.GetInt("round"), saved, saved + 1);
    }

    /// <summary>The number of the last save that the process reported as done.</summary>
    /// <param name="enough">After so many saves it need not wait for its time.</param>
    private int WriteUntilKilled(TimeSpan time, ProcessStartInfo start, int enough = int.MaxValue)
    {
        start.RedirectStandardOutput = true;
        start.Environment[FolderVariable] = _folder;
        start.Environment["DOTNET_TieredCompilation"] = "1"; // Who dies young need not be compiled well.
        using var writer = Process.Start(start)!;
        var last = writer.StandardOutput.ReadLine();
        using var end = new CancellationTokenSource();
        var killing = Task.Delay(time, end.Token).ContinueWith(_ => writer.Kill(), TaskScheduler.Default);
        while (writer.StandardOutput.ReadLine() is { } line)
        {
            last = line;
            if (--enough <= 0)
            {
                end.Cancel();
            }
        }

        killing.Wait();
        writer.WaitForExit();
        return int.Parse(last!, CultureInfo.InvariantCulture);
    }

    private static string Record(int round) => string.Join(',', Enumerable.Repeat(round, 60_000));

    [ModuleInitializer]
    internal static void WriteWhenAsked()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { } folder)
        {
            return;
        }

        using var host = new HeadlessHost(dataFolder: folder);
        for (var round = Preferences.GetInt("round") + 1; ; round++)
        {
            Preferences.SetInt("round", round);
            Preferences.SetText("record", Record(round));
            if (Preferences.SaveSoon())
            {
                Console.Out.WriteLine(round);
            }
        }
    }
}
