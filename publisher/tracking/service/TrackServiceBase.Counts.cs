/*
 * Declares the counter, performance, milestone and level calls that a concrete tracking service
 * must implement. Nothing is validated or sent here, and optional arguments that a caller leaves
 * out reach the implementation as null. The one method with a body takes an extra auto-collected
 * flag and forwards to the public LogCount.
 */
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs counters and performance measurements.</content>
public abstract partial class TrackServiceBase
{
    public abstract Task<Result> LogCount(
        string? counter,
        long? value = null,
        Taxonomy? taxonomy = null,
        string? attribute = null,
        bool? sampleByUser = null,
        double? sampleRate = null,
        DateTime? overrideFromTime = null,
        string? overrideAppId = null);

    public abstract Task<Result> LogCountDetail(
        string[]? stringValues,
        int[]? numberValues,
        bool? sampleByUser = null,
        double? sampleRate = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogPerf(
        PerfMetric metric,
        int? value = null,
        Taxonomy? taxonomy = null,
        bool? sampleByUser = null,
        double? sampleRate = null,
        DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogMilestone(string? milestone, string? value = null, DateTime? clientDeviceTs = null);

    public abstract Task<Result> LogLevel(int level, DateTime? clientDeviceTs = null);

    /// <summary>
    /// Drops isAutoCollected, so true and false lead to the same call unless a subclass overrides
    /// this overload. Passing eight arguments selects the public method; a ninth would call this
    /// one again.
    /// </summary>
    internal virtual Task<Result> LogCount(
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId,
        bool isAutoCollected) =>
        LogCount(counter, value, taxonomy, attribute, sampleByUser, sampleRate, overrideFromTime, overrideAppId);
}
