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
        if (Details is [var task, var storeIndex, var dataFolder])
        {
            Act(task, Stores[int.Parse(storeIndex, CultureInfo.InvariantCulture)].Open, dataFolder);
            return;
        }

        for (var store = 0; store < Stores.Length; store++)
        {
            var (name, open) = Stores[store];
            InFolder(folder =>
            {
                Fill(open, folder);
                MeasureStarts(table, store, folder);
                using var openStore = open(folder);
                MeasureSaves(table, $"{name}: save within a frame", openStore, isLasting: false);
                MeasureSaves(table, $"{name}: save and wait for the disk", openStore, isLasting: true);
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
            // The first time includes the time of the JIT compiler.
            Console.WriteLine(TimeToOpen(open, folder));
            Console.WriteLine(TimeToOpen(open, folder));
            return;
        }

        using var store = open(folder);
        for (var number = RoundOf(store) + 1; ; number++)
        {
            store.Save("record", Record(number), isLasting: false);
            Console.WriteLine(number);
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
        var firstTimes = new List<double>();
        var secondTimes = new List<double>();
        for (var i = 0; i < Starts; i++)
        {
            using var process = Begin("read", store, folder);

            // The first line is the name of the topic.
            var lines = process.StandardOutput.ReadToEnd().Split('\n');
            firstTimes.Add(double.Parse(lines[1], CultureInfo.CurrentCulture));
            secondTimes.Add(double.Parse(lines[2], CultureInfo.CurrentCulture));
        }

        table.Row($"{Stores[store].Name}: open at the start of a process", Middle(firstTimes), 0);
        table.Row($"{Stores[store].Name}: open again in the same process", Middle(secondTimes), 0);
    }

    /// <summary>Measures saves a few times per second, as in a game.</summary>
    private static void MeasureSaves(Table table, string label, IStore store, bool isLasting)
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

        table.Row(label, Middle(times), 0);
        table.Row($"{label}, the slowest of {Saves}", times.Max(), 0);
    }

    private void Kill(int store, string folder, TextWriter output)
    {
        var random = new Random(7);
        var failures = 0;
        for (var i = 0; i < Kills; i++)
        {
            var lastReported = SaveUntilKilled(store, folder, random.Next(200));
            using var openStore = Stores[store].Open(folder);
            var lastStored = RoundOf(openStore);
            if (lastStored < lastReported || openStore.Get("record") != Record(lastStored))
            {
                failures++;
            }
        }

        output.WriteLine($"  {Stores[store].Name}: {failures} of {Kills} killed processes lost a completed save");
    }

    /// <summary>
    /// Runs a process that saves records until it is killed, and returns the number of the last record that it reported as saved.
    /// </summary>
    private int SaveUntilKilled(int store, string folder, int milliseconds)
    {
        using var process = Begin("write", store, folder);

        // The first line is the name of the topic.
        process.StandardOutput.ReadLine();
        var lastLine = process.StandardOutput.ReadLine();
        Task.Delay(milliseconds).ContinueWith(_ => process.Kill(), TaskScheduler.Default);
        while (process.StandardOutput.ReadLine() is { } line)
        {
            lastLine = line;
        }

        process.WaitForExit();
        return int.Parse(lastLine!, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Tests saving on a disk that becomes full while the store is open, and on a disk that is full from the start. Requires Linux and root
    /// privileges, to mount a small disk.
    /// </summary>
    private static void FillDisk(string name, Func<string, IStore> open, string folder, TextWriter output)
    {
        if (!Succeeds("mount", "-t", "tmpfs", "-o", $"size={DiskSize}", "none", folder))
        {
            output.WriteLine($"  {name}: a full disk was not tested, because this requires Linux and root privileges");
            return;
        }

        try
        {
            Fill(open, folder);
            output.WriteLine($"  {name}: {SavesOnFullDisk(open, folder, Saves)} of {Saves} saves succeed on a disk that becomes full while the store is open");
            TakeAllRoom(Path.Combine(folder, "filler"));
            output.WriteLine($"  {name}: {SavesOnFullDisk(open, folder, 0)} of {Saves} saves succeed on a disk that is full from the start");
        }
        finally
        {
            Succeeds("umount", folder);
        }
    }

    /// <summary>Opens a store, fills the disk, and returns how many of the following saves succeed.</summary>
    private static int SavesOnFullDisk(Func<string, IStore> open, string folder, int savesBefore)
    {
        var filler = Path.Combine(folder, "filler");
        try
        {
            var firstNumber = 0;
            using (var store = open(folder))
            {
                firstNumber = RoundOf(store);
                for (var i = 0; i < savesBefore; i++)
                {
                    store.Save("record", Record(firstNumber), isLasting: true);
                }

                TakeAllRoom(filler);
                for (var i = 1; i <= Saves; i++)
                {
                    store.Save("record", Record(firstNumber + i), isLasting: true);
                }
            }

            // Saved data must be readable as soon as there is space again.
            File.Delete(filler);
            using var reopenedStore = open(folder);
            return RoundOf(reopenedStore) - firstNumber;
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

    /// <summary>Creates a long text that starts with a number, to recognise the record later.</summary>
    private static string Record(int number) => $"{number} ".PadRight(RecordLength, (char)('a' + (number % 26)));

    /// <summary>Returns the number of the record in a store, or 0 if it has none.</summary>
    private static int RoundOf(IStore store)
    {
        var record = store.Get("record");
        return record.Length == 0 ? 0 : int.Parse(record.AsSpan(0, record.IndexOf(' ')), CultureInfo.InvariantCulture);
    }

    private static double Middle(IReadOnlyCollection<double> times) => times.Order().ElementAt(times.Count / 2);

    private static void InFolder(Action<string> action)
    {
        var folder = Directory.CreateTempSubdirectory("storage-").FullName;
        action(folder);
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
