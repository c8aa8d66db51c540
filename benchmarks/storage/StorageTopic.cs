using System.Diagnostics;
using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Benchmarks;

/// <summary>
/// Compares the engine's preferences with SQLite: the time to open and save, and whether data survives a killed process and a full disk.
/// </summary>
internal sealed class StorageTopic : Topic
{
    private const int Starts = 15;
    private const int Saves = 60;
    private const int Kills = 20;
    private const int RecordLength = 300_000;
    private const string DiskSize = "16m";

    private static readonly (string Name, Func<string, IStore> Open)[] Stores =
        [("own store", static folder => new OwnStore(folder)), ("SQLite", static folder => new SqliteStore(folder))];

    public override string Name => "storage: a record of 300 KB in a store of 1 MB, beside SQLite";

    public override void Run(Table table)
    {
        if (Details is [var task, var number, var folder])
        {
            Act(task, Stores[int.Parse(number, CultureInfo.InvariantCulture)].Open, folder);
            return;
        }

        for (var store = 0; store < Stores.Length; store++)
        {
            var (name, open) = Stores[store];
            InFolder(folder =>
            {
                Fill(open, folder);
                MeasureStarts(table, store, folder);
                using var opened = open(folder);
                MeasureSaves(table, $"{name}: save within a frame", opened, isLasting: false);
                MeasureSaves(table, $"{name}: save and wait for the disk", opened, isLasting: true);
            });
            Quietly.Run(output =>
            {
                InFolder(folder => Kill(store, folder, output));
                InFolder(folder => FillDisk(name, open, folder, output));
            });
        }
    }

    /// <summary>Runs in a separate process: either measures the time to open the store, or saves until the process is killed.</summary>
    private static void Act(string task, Func<string, IStore> open, string folder)
    {
        if (task == "read")
        {
            Console.WriteLine(TimeToOpen(open, folder));
            Console.WriteLine(TimeToOpen(open, folder));
            return;
        }

        using var store = open(folder);
        for (var round = RoundOf(store) + 1; ; round++)
        {
            store.Save("record", Record(round), isLasting: false);
            Console.WriteLine(round);
        }
    }

    private static double TimeToOpen(Func<string, IStore> open, string folder)
    {
        var start = Stopwatch.GetTimestamp();
        using var store = open(folder);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private void MeasureStarts(Table table, int store, string folder)
    {
        var times = Enumerable.Range(0, Starts).Select(_ =>
        {
            using var process = Begin("read", store, folder);
            return process.StandardOutput.ReadToEnd().Split('\n')[1..3].Select(double.Parse).ToArray();
        }).ToArray();
        table.Row($"{Stores[store].Name}: open at the start of a process", Middle(times.Select(static time => time[0])), 0);
        table.Row($"{Stores[store].Name}: open once its code is in use", Middle(times.Select(static time => time[1])), 0);
    }

    /// <summary>Measures saves a few times per second, as in a game.</summary>
    private static void MeasureSaves(Table table, string what, IStore store, bool isLasting)
    {
        store.Save("record", Record(0), isLasting);
        var times = new double[Saves];
        for (var i = 0; i < Saves; i++)
        {
            var record = Record(i);
            Thread.Sleep(50);
            var start = Stopwatch.GetTimestamp();
            store.Save("record", record, isLasting);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        table.Row(what, Middle(times), 0);
        table.Row($"{what}, the slowest of {Saves}", times.Max(), 0);
    }

    private void Kill(int store, string folder, TextWriter output)
    {
        var (moments, lost) = (new Random(7), 0);
        for (var i = 0; i < Kills; i++)
        {
            using var process = Begin("write", store, folder);
            process.StandardOutput.ReadLine();
            var last = process.StandardOutput.ReadLine();
            Task.Delay(moments.Next(200)).ContinueWith(_ => process.Kill(), TaskScheduler.Default);
            while (process.StandardOutput.ReadLine() is { } line)
            {
                last = line;
            }

            process.WaitForExit();
            using var opened = Stores[store].Open(folder);
            lost += RoundOf(opened) >= int.Parse(last!, CultureInfo.InvariantCulture) && opened.Get("record") == Record(RoundOf(opened)) ? 0 : 1;
        }

        output.WriteLine($"  {Stores[store].Name}: {lost} of {Kills} killed processes have lost a save that was done");
    }

    /// <summary>
    /// Tests saving on a disk that becomes full while the store is open, and on a disk that is full from the start. Requires Linux and root
    /// privileges, to mount a small disk.
    /// </summary>
    private static void FillDisk(string name, Func<string, IStore> open, string folder, TextWriter output)
    {
        if (!Succeeds("mount", "-t", "tmpfs", "-o", $"size={DiskSize}", "none", folder))
        {
            output.WriteLine($"  {name}: no full disk here, which takes an administrator of a Linux");
            return;
        }

        try
        {
            Fill(open, folder);
            output.WriteLine($"  {name}: {SavesOnFullDisk(open, folder, Saves)} of {Saves} saves are kept on a disk that fills up while it is open");
            TakeAllRoom(Path.Combine(folder, "filler"));
            output.WriteLine($"  {name}: {SavesOnFullDisk(open, folder, 0)} of {Saves} saves are kept on a disk that is full when it opens");
        }
        finally
        {
            Succeeds("umount", folder);
        }
    }

    private static int SavesOnFullDisk(Func<string, IStore> open, string folder, int savesBefore)
    {
        var (before, filler) = (0, Path.Combine(folder, "filler"));
        try
        {
            using (var store = open(folder))
            {
                before = RoundOf(store);
                for (var i = 0; i < savesBefore; i++)
                {
                    store.Save("record", Record(before), isLasting: true);
                }

                TakeAllRoom(filler);
                for (var round = before + 1; round <= before + Saves; round++)
                {
                    store.Save("record", Record(round), isLasting: true);
                }
            }

            // Saved data must be readable as soon as there is space again.
            File.Delete(filler);
            using var next = open(folder);
            return RoundOf(next) - before;
        }
        catch (SqliteException)
        {
            return 0;
        }
    }

    private static void TakeAllRoom(string path)
    {
        try
        {
            using var file = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.None, bufferSize: 0);
            while (true)
            {
                file.Write(new byte[4096]);
            }
        }
        catch (IOException)
        {
            // The disk is full now.
        }
    }

    private static void Fill(Func<string, IStore> open, string folder)
    {
        using var store = open(folder);
        for (var i = 0; i < 700; i++)
        {
            store.Save($"other {i}", new string('o', 1000), isLasting: false);
        }

        store.Save("record", Record(0), isLasting: true);
    }

    private static string Record(int round) => $"{round} ".PadRight(RecordLength, (char)('a' + (round % 26)));

    private static int RoundOf(IStore store) =>
        store.Get("record") is { Length: > 0 } record ? int.Parse(record.AsSpan(0, record.IndexOf(' ')), CultureInfo.InvariantCulture) : 0;

    private static double Middle(IEnumerable<double> times) => times.Order().ToArray() is var sorted ? sorted[sorted.Length / 2] : 0;

    private static void InFolder(Action<string> act)
    {
        var folder = Directory.CreateTempSubdirectory("storage-").FullName;
        act(folder);
        Directory.Delete(folder, recursive: true);
    }

    private Process Begin(string task, int store, string folder) => Process.Start(
        new ProcessStartInfo(Environment.ProcessPath!, [Name, task, $"{store}", folder]) { RedirectStandardOutput = true })!;

    private static bool Succeeds(string program, params string[] arguments)
    {
        if (!OperatingSystem.IsLinux())
        {
            return false;
        }

        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardError = true })!;
        process.WaitForExit();
        return process.ExitCode == 0;
    }
}
