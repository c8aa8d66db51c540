/*
 * Each method here ends in one AddCall, which gets a lambda for the factory and another for the
 * log. The first runs at once, the second only for a call that the factory created but that is
 * invalid, so a valid call costs no formatting. AddCall takes the method's name from the caller,
 * which is why the log names the right method without being told.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs counters and performance measurements.</content>
public partial class BatchedTrackService
{
    /// <summary>
    /// The named argument selects the internal overload, which does the work.
    /// </summary>
    public override Task<Result> LogCount(
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId) =>
        LogCount(counter, value, taxonomy, attribute, sampleByUser, sampleRate, overrideFromTime, overrideAppId, isAutoCollected: false);

    /// <summary>
    /// In the log, array elements are joined with commas: the arrays a, b and 1, 2 give
    /// "stringValues=a,b,numberValues=1,2", followed by the other arguments that are set.
    /// </summary>
    public override Task<Result> LogCountDetail(
        string[]? stringValues,
        int[]? numberValues,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? clientDeviceTs) => AddCall(
            "LogCountDetail called.",
            factory => factory.CreateCountDetailTrack(stringValues, numberValues, sampleByUser, sampleRate, clientDeviceTs),
            formatArguments: () => $"{stringValues}{numberValues}{sampleByUser}{sampleRate}{clientDeviceTs}");

    public override Task<Result> LogPerf(
        PerfMetric metric,
        int? value,
        Taxonomy? taxonomy,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? clientDeviceTs) => AddCall(
            "LogPerf called with metric: {0}, value: {1}.",
            factory => factory.CreatePerfTrack(metric, value, taxonomy, sampleByUser, sampleRate, clientDeviceTs),
            formatArguments: () => $"{metric}{value}{taxonomy}{sampleByUser}{sampleRate}{clientDeviceTs}",
            arg0: metric,
            arg1: value);

    public override Task<Result> LogMilestone(string? milestone, string? value, DateTime? clientDeviceTs) => AddCall(
        "LogMilestone called with milestone: {0}, value: {1}",
        factory => factory.CreateMilestoneTrack(milestone, value, clientDeviceTs),
        formatArguments: () => $"{milestone}{value}{clientDeviceTs}",
        arg0: milestone,
        arg1: value);

    /// <summary>
    /// With level 5 and no time, an invalid call is logged as "Bad TrackCall in
    /// BatchedTrackService.LogLevel:level=5", since a null argument leaves no entry.
    /// </summary>
    public override Task<Result> LogLevel(int level, DateTime? clientDeviceTs) => AddCall(
        "LogLevel called with level: {0}",
        factory => factory.CreateLevelTrack(level, clientDeviceTs),
        formatArguments: () => $"{level}{clientDeviceTs}",
        arg0: level);

    /// <summary>
    /// The last two arguments go to AddCall by position: the flag to isAutoCollected and the
    /// counter to arg0, which fills {0}.
    /// </summary>
    internal override Task<Result> LogCount(
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId,
        bool isAutoCollected) => AddCall(
            "LogCount called for counter {0}.",
            factory => factory.CreateCountTrack(
                counter, value, taxonomy, attribute, sampleByUser, sampleRate, overrideFromTime, overrideAppId),
            formatArguments: () => $"{value}{taxonomy}{attribute}{sampleByUser}{sampleRate}{overrideFromTime}{overrideAppId}",
            isAutoCollected,
            counter);
}
