using System.Diagnostics;
using System.Globalization;
using Microsoft.Data.Sqlite;

namespace Benchmarks;

/// <summary>
/// Compares the engine's preferences with SQLite: the time to open and save, and whether data survives a killed process and a full disk.
/// </summary>
internal sealed class StorageTopic : Topic
{
    private const int StartCount = 15;
    private const int SaveCount = 60;
    private const int KillCount = 20;
    private const int RecordLength = 300_000;
    private const string DiskSize = "16m";

    private static readonly (string Name, Func<string, ITextStore> Open)[] Stores =
        [("own store", static folder => new PreferencesStore(folder)), ("SQLite", static folder => new SqliteStore(folder))];

    public override string Name => "storage: a record of 300 KB in a store of 1 MB, compared with SQLite";

    public override void Run(ResultTable table)
    {
        // With options, this process was started by StartChildProcess.
        if (Options is [var task, var storeOption, var dataFolder])
        {
            RunAsChildProcess(task, Stores[int.Parse(storeOption, CultureInfo.InvariantCulture)].Open, dataFolder);
            return;
        }

        for (var storeIndex = 0; storeIndex < Stores.Length; storeIndex++)
        {
            var (name, open) = Stores[storeIndex];
            RunInTemporaryFolder(folder =>
            {
                StoreTestData(open, folder);
                MeasureStarts(table, storeIndex, folder);
                using var store = open(folder);
                MeasureSaves(table, $"{name}: save within a frame", store, waitForDisk: false);
                MeasureSaves(table, $"{name}: save and wait for the disk", store, waitForDisk: true);
            });
            QuietConsole.Run(output =>
            {
                RunInTemporaryFolder(folder => TestKilledProcesses(storeIndex, folder, output));
                RunInTemporaryFolder(folder => TestFullDisk(name, open, folder, output));
            });
        }
    }

    /// <summary>
    /// Performs a task in a separate process: either measures the time to open the store, or saves until the process is killed.
    /// </summary>
    private static void RunAsChildProcess(string task, Func<string, ITextStore> open, string folder)
    {
        if (task == "read")
        {
            // The first time includes the time of the JIT compiler.
            Console.WriteLine(MeasureOpening(open, folder).ToString(CultureInfo.InvariantCulture));
            Console.WriteLine(MeasureOpening(open, folder).ToString(CultureInfo.InvariantCulture));
            return;
        }

        using var store = open(folder);
        for (var number = GetRecordNumber(store) + 1; ; number++)
        {
            store.Save("record", CreateRecord(number), waitForDisk: false);
            Console.WriteLine(number);
        }
    }

    private static double MeasureOpening(Func<string, ITextStore> open, string folder)
    {
        var start = Stopwatch.GetTimestamp();
        using var store = open(folder);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    private void MeasureStarts(ResultTable table, int storeIndex, string folder)
    {
        var firstTimes = new List<double>();
        var secondTimes = new List<double>();
        for (var i = 0; i < StartCount; i++)
        {
            using var process = StartChildProcess("read", storeIndex, folder);

            // The first line is the name of the topic.
            var lines = process.StandardOutput.ReadToEnd().Split('\n');
            firstTimes.Add(double.Parse(lines[1], CultureInfo.InvariantCulture));
            secondTimes.Add(double.Parse(lines[2], CultureInfo.InvariantCulture));
        }

        table.AddRow($"{Stores[storeIndex].Name}: open at the start of a process", GetMedian(firstTimes));
        table.AddRow($"{Stores[storeIndex].Name}: open again in the same process", GetMedian(secondTimes));
    }

    /// <summary>Measures how long saving takes if a game saves up to 20 times per second.</summary>
    private static void MeasureSaves(ResultTable table, string label, ITextStore store, bool waitForDisk)
    {
        const int PauseMilliseconds = 50;
        store.Save("record", CreateRecord(0), waitForDisk);
        var times = new double[SaveCount];
        for (var i = 0; i < SaveCount; i++)
        {
            var record = CreateRecord(i);
            Thread.Sleep(PauseMilliseconds);
            var start = Stopwatch.GetTimestamp();
            store.Save("record", record, waitForDisk);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        table.AddRow(label, GetMedian(times));
        table.AddRow($"{label}, the slowest of {SaveCount}", times.Max());
    }

    private void TestKilledProcesses(int storeIndex, string folder, TextWriter output)
    {
        const int MaxMillisecondsUntilKill = 200;

        // With a fixed seed, the processes are killed after the same times in every run.
        var random = new Random(7);
        var failureCount = 0;
        for (var i = 0; i < KillCount; i++)
        {
            var lastReportedNumber = SaveUntilKilled(storeIndex, folder, random.Next(MaxMillisecondsUntilKill));
            using var store = Stores[storeIndex].Open(folder);
            var lastStoredNumber = GetRecordNumber(store);
            if (lastStoredNumber < lastReportedNumber || store.Get("record") != CreateRecord(lastStoredNumber))
            {
                failureCount++;
            }
        }

        output.WriteLine($"  {Stores[storeIndex].Name}: {failureCount} of {KillCount} killed processes lost a completed save");
    }

    /// <summary>
    /// Starts a process that saves records, kills it after the given time, and returns the number of the last record that it reported as
    /// saved.
    /// </summary>
    private int SaveUntilKilled(int storeIndex, string folder, int millisecondsUntilKill)
    {
        using var process = StartChildProcess("write", storeIndex, folder);

        // The first line is the name of the topic.
        process.StandardOutput.ReadLine();
        var lastLine = process.StandardOutput.ReadLine();
        Task.Delay(millisecondsUntilKill).ContinueWith(_ => process.Kill(), TaskScheduler.Default);
        while (process.StandardOutput.ReadLine() is { } line)
        {
            lastLine = line;
        }

        process.WaitForExit();
        return int.Parse(lastLine!, CultureInfo.InvariantCulture);
    }

    /// <summary>Tests saving on a disk that becomes full while the store is open, and on a disk that is full from the start.</summary>
    /// <remarks>Requires Linux and root privileges, to mount a small disk.</remarks>
    private static void TestFullDisk(string name, Func<string, ITextStore> open, string folder, TextWriter output)
    {
        if (!TryRun("mount", "-t", "tmpfs", "-o", $"size={DiskSize}", "none", folder))
        {
            output.WriteLine($"  {name}: a full disk was not tested, because this requires Linux and root privileges");
            return;
        }

        try
        {
            StoreTestData(open, folder);
            var saves = CountSavesOnFullDisk(open, folder, savesBeforeDiskIsFull: SaveCount);
            output.WriteLine($"  {name}: {saves} of {SaveCount} saves succeed on a disk that becomes full while the store is open");
            FillRemainingSpace(Path.Combine(folder, "filler"));
            saves = CountSavesOnFullDisk(open, folder, savesBeforeDiskIsFull: 0);
            output.WriteLine($"  {name}: {saves} of {SaveCount} saves succeed on a disk that is full from the start");
        }
        finally
        {
            TryRun("umount", folder);
        }
    }

    /// <summary>
    /// Replaces a record repeatedly on a disk that becomes full. Returns how many of the changes are preserved after the store has been
    /// closed and opened again.
    /// </summary>
    private static int CountSavesOnFullDisk(Func<string, ITextStore> open, string folder, int savesBeforeDiskIsFull)
    {
        var filler = Path.Combine(folder, "filler");
        try
        {
            int initialNumber;
            using (var store = open(folder))
            {
                initialNumber = GetRecordNumber(store);
                for (var i = 0; i < savesBeforeDiskIsFull; i++)
                {
                    store.Save("record", CreateRecord(initialNumber), waitForDisk: true);
                }

                FillRemainingSpace(filler);
                for (var i = 1; i <= SaveCount; i++)
                {
                    store.Save("record", CreateRecord(initialNumber + i), waitForDisk: true);
                }
            }

            // Saved data must be readable as soon as there is space again.
            File.Delete(filler);
            using var reopenedStore = open(folder);
            return GetRecordNumber(reopenedStore) - initialNumber;
        }
        catch (SqliteException)
        {
            // SQLite cannot open its database on a full disk.
            return 0;
        }
    }

    private static void FillRemainingSpace(string path)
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

    private static void StoreTestData(Func<string, ITextStore> open, string folder)
    {
        using var store = open(folder);
        for (var i = 0; i < 700; i++)
        {
            store.Save($"other {i}", new string('o', 1000), waitForDisk: false);
        }

        store.Save("record", CreateRecord(0), waitForDisk: true);
    }

    /// <summary>Creates a long string that starts with the given number, which identifies the record later.</summary>
    private static string CreateRecord(int number) => $"{number} ".PadRight(RecordLength, (char)('a' + (number % 26)));

    /// <summary>Returns the number at the start of the stored record, or 0 if the store is empty.</summary>
    private static int GetRecordNumber(ITextStore store)
    {
        var record = store.Get("record");
        return record.Length == 0 ? 0 : int.Parse(record.AsSpan(0, record.IndexOf(' ')), CultureInfo.InvariantCulture);
    }

    private static double GetMedian(IReadOnlyCollection<double> times) => times.Order().ElementAt(times.Count / 2);

    private static void RunInTemporaryFolder(Action<string> action)
    {
        var folder = Directory.CreateTempSubdirectory("storage-").FullName;
        action(folder);
        Directory.Delete(folder, recursive: true);
    }

    private Process StartChildProcess(string task, int storeIndex, string folder) => Process.Start(
        new ProcessStartInfo(Environment.ProcessPath!, [Name, task, $"{storeIndex}", folder]) { RedirectStandardOutput = true })!;

    private static bool TryRun(string program, params string[] arguments)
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
