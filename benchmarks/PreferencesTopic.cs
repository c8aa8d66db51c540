using System.Diagnostics;
using Nexo;

namespace Benchmarks;

internal sealed class PreferencesTopic : Topic
{
    private const int SaveCount = 60;

    public override string Name => "Preferences: a record of 300 KB in a store of 1 MB";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();

        // Together with the record that MeasureSaves stores, the preferences contain 1 MB.
        for (var i = 0; i < 700; i++)
        {
            Preferences.SetText($"other {i}", new string('o', 1000));
        }

        Preferences.Save();

        // The first save is not measured, because it would include the time of the JIT compiler. The released program is compiled ahead of
        // time.
        Preferences.SetInt("round", 1);
        Preferences.SaveSoon();
        MeasureSaves(table, "save within a frame", Preferences.SaveSoon, limit: 2);
        MeasureSaves(table, "save and wait for the disk", Preferences.Save);
        table.Measure("read a number and a string", () =>
        {
            Preferences.GetInt("round");
            Preferences.GetText("record");
        });
    }

    /// <summary>
    /// Measures how long saving takes if a game saves up to 20 times per second. Saving without pauses would only measure the speed of the
    /// disk.
    /// </summary>
    private static void MeasureSaves(ResultTable table, string label, Func<bool> save, double? limit = null)
    {
        const int RecordLength = 300_000;
        const int PauseMilliseconds = 50;
        var times = new List<double>();
        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < SaveCount; i++)
        {
            var record = new string((char)('a' + (i % 26)), RecordLength);
            Thread.Sleep(PauseMilliseconds);
            var start = Stopwatch.GetTimestamp();
            Preferences.SetText("record", record);
            save();
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        var allocatedBytes = (GC.GetAllocatedBytesForCurrentThread() - bytesBefore) / SaveCount;
        var bytesWithoutRecord = allocatedBytes - (RecordLength * sizeof(char));
        times.Sort();
        table.AddRow(label, times[SaveCount / 2], bytesWithoutRecord, limit);
        table.AddRow($"{label}, the slowest of {SaveCount}", times[^1], bytesWithoutRecord);
    }
}
