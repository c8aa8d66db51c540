using System.Diagnostics;

namespace Benchmarks;

/// <summary>Measures actions and prints a row for each.</summary>
internal sealed class Table
{
    /// <summary>For a first run that only lets the runtime compile.</summary>
    public bool IsSilent { get; init; }

    /// <summary>The time of one call in milliseconds: the middle one of several runs, each as long as it takes to be exact.</summary>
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

    /// <summary>Measures one action beside another, call by call in turns, so that whatever else the machine does slows down both.</summary>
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

    /// <summary>Code runs at its full speed only after a while, when the runtime has compiled it anew.</summary>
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
