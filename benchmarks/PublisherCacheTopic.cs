/*
 * Measures how long a read takes when eight threads read the same cache at once, and repeats this
 * with a concurrent dictionary as a baseline. Both are filled first with the same keys, and the
 * readers stay within them. The median of seven runs is divided by the total number of reads.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Benchmarks;

internal sealed class PublisherCacheTopic : Topic
{
    private const int ThreadCount = 8;
    private const int ReadsPerThread = 200_000;

    public override string Name => "publisher cache: reads by eight threads, compared with a concurrent dictionary of .NET";

    public override void Run(ResultTable table)
    {
        var cache = new Cache();
        var dictionary = new ConcurrentDictionary<int, string>();
        for (var i = 0; i < AsyncCacheBase<int, string>.DefaultMax; i++)
        {
            cache.Update(i, "value");
            dictionary[i] = "value";
        }

        MeasureReads(table, "read a cached value, which also marks it as used", key => cache.Get(key));
        // Wrapping the value in a task gives both delegates the same signature, so MeasureReads
        // can treat them alike.
        MeasureReads(table, "the same with a dictionary, which never removes values", key => Task.FromResult(dictionary[key]));
    }

    private static void MeasureReads(ResultTable table, string label, Func<int, Task> readValue)
    {
        const int RunCount = 7;
        var times = new List<double>();
        for (var run = 0; run < RunCount; run++)
        {
            // The clock starts before the threads are created, so their creation, start and
            // joining count too. The many reads per thread keep that share small.
            var start = Stopwatch.GetTimestamp();
            var threads = Enumerable.Range(0, ThreadCount).Select(_ => new Thread(() => ReadValues(readValue))).ToArray();
            Array.ForEach(threads, static thread => thread.Start());
            Array.ForEach(threads, static thread => thread.Join());
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        times.Sort();
        // The list is sorted, so index 3 of 7 is the median. 16 ms for 8 * 200,000 = 1,600,000
        // reads would give 0.00001 ms per read.
        table.AddRow(label, times[RunCount / 2] / (ThreadCount * ReadsPerThread));
    }

    private static void ReadValues(Func<int, Task> readValue)
    {
        for (var i = 0; i < ReadsPerThread; i++)
        {
            // The remainder wraps the counter around, so the keys run from 0 to DefaultMax - 1,
            // just those that were filled in.
            readValue(i % AsyncCacheBase<int, string>.DefaultMax);
        }
    }

    private sealed class Cache : AsyncCacheBase<int, string>
    {
        /// <summary>
        /// Both overloads find nothing, so values enter this cache through Update.
        /// </summary>
        protected override Task<Option<string>> Fetch(int key) => Task.FromResult(Option<string>.None());

        protected override Task<IReadOnlyDictionary<int, string>?> Fetch(IReadOnlySet<int> keys) =>
            Task.FromResult<IReadOnlyDictionary<int, string>?>(null);

        protected override bool IsNewer(string cached, string candidate) => true;
    }
}
