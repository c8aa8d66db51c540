using System.Diagnostics;

namespace Benchmarks;

/// <summary>Measures actions and prints the result of each as a row.</summary>
internal sealed class Table
{
    /// <summary>Whether to print nothing, for a first run that only warms up the JIT compiler.</summary>
    public bool IsSilent { get; init; }

    /// <summary>Measures an action, prints the result, and returns the median time of a call in milliseconds.</summary>
    public double Measure(string what, Action action, double? limit = null)
    {
        WarmUp(action);
        var calls = 1;
        while (Time(action, calls).Milliseconds < 20 && calls < 1 << 24)
        {
            calls *= 4;
        }

        var runs = Enumerable.Range(0, 7).Select(_ => Time(action, calls)).OrderBy(r => r.Milliseconds).ToArray();
        var middle = runs[runs.Length / 2];
        Row(what, middle.Milliseconds / calls, middle.Bytes / calls, limit);
        return middle.Milliseconds / calls;
    }

    /// <summary>Compares an action with a reference action. The calls alternate, so that other load on the machine affects both.</summary>
    public void Compare(string known, Action usual, string what, Action action, double allowedFactor)
    {
        const int Calls = 2000;
        WarmUp(usual);
        WarmUp(action);
        var runs = Enumerable.Range(0, Calls).Select(_ => (Usual: Time(usual, 1), Other: Time(action, 1))).ToArray();
        var (middle, other) = (Middle(runs.Select(static run => run.Usual)), Middle(runs.Select(static run => run.Other)));
        Row(known, middle.Milliseconds, middle.Bytes);
        Row(what, other.Milliseconds, other.Bytes, Math.Round(middle.Milliseconds * allowedFactor, 3));

        static (double Milliseconds, long Bytes) Middle(IEnumerable<(double Milliseconds, long Bytes)> times) =>
            times.OrderBy(static time => time.Milliseconds).ElementAt(Calls / 2);
    }

    public void Row(string what, double milliseconds, long bytes, double? limit = null)
    {
        if (IsSilent)
        {
            return;
        }

        var verdict = limit == null ? "" : milliseconds <= limit ? $"   within {limit} ms" : $"   ABOVE {limit} ms";
        Console.WriteLine($"  {what,-62} {Readable(milliseconds),12} {bytes,10:N0} B{verdict}");
    }

    /// <summary>Runs an action for half a second, because the runtime only optimises code that runs frequently.</summary>
    private static void WarmUp(Action action)
    {
        var start = Stopwatch.GetTimestamp();
        do
        {
            action();
        }
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < 0.5);
    }

    private static string Readable(double milliseconds) => milliseconds switch
    {
        >= 1 => $"{milliseconds:F2} ms",
        >= 0.001 => $"{milliseconds * 1e3:F2} us",
        _ => $"{milliseconds * 1e6:F1} ns",
    };

    private static (double Milliseconds, long Bytes) Time(Action action, int calls)
    {
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < calls; i++)
        {
            action();
        }

        var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        return (time, GC.GetAllocatedBytesForCurrentThread() - bytes);
    }
}
