/*
 * Sends counts, performance values, milestones and levels, one request for each call. Each method
 * passes SendCall a delegate that writes the body through TrackUtils, so no data is checked until
 * SendCall runs the delegate. If the delegate returns false, the caller gets the precondition
 * error and nothing is sent.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends counters and performance measurements.</content>
public partial class TrackServiceJson
{
    /// <summary>
    /// The trace message is logged before the body is written, so a call that is then refused still
    /// shows up in the log, with a null counter if none was given.
    /// </summary>
    public override Task<Result> LogCount(
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId) => SendCall(
            TrackApi.LogCount,
            json => TrackUtils.WriteCount(
                json, counter, value, taxonomy, attribute, sampleByUser, sampleRate, overrideFromTime, overrideAppId),
            "LogCount called for counter {0}.",
            counter);

    public override Task<Result> LogCountDetail(
        string[]? stringValues, int[]? numberValues, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogCountDetail,
            json => TrackUtils.WriteCountDetail(json, stringValues, numberValues, sampleByUser, sampleRate, clientDeviceTs),
            "LogCountDetail called.");

    /// <summary>
    /// The arguments after the trace message fill its placeholders by position, so metric must stay
    /// before value.
    /// </summary>
    public override Task<Result> LogPerf(
        PerfMetric metric, int? value, Taxonomy? taxonomy, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs) => SendCall(
            TrackApi.LogPerf,
            json => TrackUtils.WritePerf(json, metric, value, taxonomy, sampleByUser, sampleRate, clientDeviceTs),
            "LogPerf called with metric: {0}, value: {1}.",
            metric, value);

    public override Task<Result> LogMilestone(string? milestone, string? value, DateTime? clientDeviceTs) => SendCall(
        TrackApi.LogMilestone,
        json => TrackUtils.WriteMilestone(json, milestone, value, clientDeviceTs),
        "LogMilestone called with milestone: {0}, value: {1}",
        milestone, value);

    public override Task<Result> LogLevel(int level, DateTime? clientDeviceTs) => SendCall(
        TrackApi.LogLevel,
        json => TrackUtils.WriteLevel(json, level, clientDeviceTs),
        "LogLevel called with level: {0}",
        level);
}
