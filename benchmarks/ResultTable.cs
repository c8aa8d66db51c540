using System.Diagnostics;

namespace Benchmarks;

/// <summary>Measures actions and prints the result of each as a row.</summary>
internal sealed class ResultTable
{
    /// <summary>Whether to print nothing, for a first run that only warms up the JIT compiler.</summary>
    public bool IsSilent { get; init; }

    /// <summary>Measures an action, prints the result, and returns the median time of a call in milliseconds.</summary>
    /// <param name="limit">The maximum time in milliseconds, or null for no limit.</param>
    public double Measure(string label, Action action, double? limit = null)
    {
        // Each run must be long enough for an accurate result.
        const double MinRunMilliseconds = 20;
        const int MaxCalls = 1 << 24;
        const int RunCount = 7;
        WarmUp(action);
        var callCount = 1;
        while (MeasureCalls(action, callCount).Milliseconds < MinRunMilliseconds && callCount < MaxCalls)
        {
            callCount *= 4;
        }

        var runs = Enumerable.Range(0, RunCount).Select(_ => MeasureCalls(action, callCount))
            .OrderBy(static run => run.Milliseconds).ToArray();
        var median = runs[RunCount / 2];
        AddRow(label, median.Milliseconds / callCount, median.Bytes / callCount, limit);
        return median.Milliseconds / callCount;
    }

    /// <summary>
    /// Compares the time of an action with that of a reference action. The calls alternate, so that other load on the machine affects both.
    /// </summary>
    /// <param name="allowedFactor">The maximum time of the action, relative to that of the reference action.</param>
    public void Compare(string referenceLabel, Action referenceAction, string label, Action action, double allowedFactor)
    {
        const int CallCount = 2000;
        WarmUp(referenceAction);
        WarmUp(action);
        var runs = Enumerable.Range(0, CallCount)
            .Select(_ => (Reference: MeasureCalls(referenceAction, callCount: 1), Action: MeasureCalls(action, callCount: 1)))
            .ToArray();
        var reference = GetMedian(runs.Select(static run => run.Reference));
        var result = GetMedian(runs.Select(static run => run.Action));
        AddRow(referenceLabel, reference.Milliseconds, reference.Bytes);
        AddRow(label, result.Milliseconds, result.Bytes, Math.Round(reference.Milliseconds * allowedFactor, 3));

        static (double Milliseconds, long Bytes) GetMedian(IEnumerable<(double Milliseconds, long Bytes)> times) =>
            times.OrderBy(static time => time.Milliseconds).ElementAt(CallCount / 2);
    }

    /// <summary>Prints a row with a label, the measured time and, if there is a limit, whether the time is within the limit.</summary>
    /// <param name="bytes">The amount of allocated memory.</param>
    /// <param name="limit">The maximum time in milliseconds, or null for no limit.</param>
    public void AddRow(string label, double milliseconds, long bytes = 0, double? limit = null)
    {
        if (IsSilent)
        {
            return;
        }

        var verdict = "";
        if (limit != null)
        {
            verdict = milliseconds <= limit ? $"   within {limit} ms" : $"   ABOVE {limit} ms";
        }

        Console.WriteLine($"  {label,-62} {FormatTime(milliseconds),12} {bytes,10:N0} B{verdict}");
    }

    /// <summary>Repeats an action for half a second, so that the runtime optimises its code before it is measured.</summary>
    private static void WarmUp(Action action)
    {
        var start = Stopwatch.GetTimestamp();
        do
        {
            action();
        }
        while (Stopwatch.GetElapsedTime(start).TotalSeconds < 0.5);
    }

    private static string FormatTime(double milliseconds) => milliseconds switch
    {
        >= 1 => $"{milliseconds:F2} ms",
        >= 0.001 => $"{milliseconds * 1e3:F2} us",
        _ => $"{milliseconds * 1e6:F1} ns",
    };

    private static (double Milliseconds, long Bytes) MeasureCalls(Action action, int callCount)
    {
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < callCount; i++)
        {
            action();
        }

        var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        return (time, GC.GetAllocatedBytesForCurrentThread() - bytes);
    }
}
