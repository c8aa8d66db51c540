/*
 * Builds tracking calls for counters, performance readings, language, milestones, levels and user
 * agents. Each method pairs one TrackApi value with a lambda that passes the arguments to a
 * TrackUtils writer, and gives both to Create. Create runs the lambda at once on a new
 * JsonFragment, and the caller gets null when the writer returns false. No state is kept between
 * calls, so the methods can run in any order.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Creates calls with counters, measurements and device information.</content>
public partial class JsonTrackCallFactory
{
    /// <summary>
    /// Ends with overrideFromTime and overrideAppId where the other methods here end with
    /// clientDeviceTs. A null counter or value is passed on as it is, so the writer decides whether
    /// a call can be built.
    /// </summary>
    public override TrackCallBase? CreateCountTrack(
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId) => Create(
            TrackApi.LogCount,
            json => TrackUtils.WriteCount(
                json, counter, value, taxonomy, attribute, sampleByUser, sampleRate, overrideFromTime, overrideAppId));

    public override TrackCallBase? CreateCountDetailTrack(
        string?[]? stringValues, int[]? numberValues, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs) => Create(
            TrackApi.LogCountDetail,
            json => TrackUtils.WriteCountDetail(json, stringValues, numberValues, sampleByUser, sampleRate, clientDeviceTs));

    public override TrackCallBase? CreatePerfTrack(
        PerfMetric metric, int? value, Taxonomy? taxonomy, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs) => Create(
            TrackApi.LogPerf,
            json => TrackUtils.WritePerf(json, metric, value, taxonomy, sampleByUser, sampleRate, clientDeviceTs));

    public override TrackCallBase? CreateLanguageTrack(
        string? language, int? value1, int? value2, Taxonomy? taxonomy, bool? isChanged, DateTime? clientDeviceTs) => Create(
            TrackApi.LogLanguage,
            json => TrackUtils.WriteLanguage(json, language, value1, value2, taxonomy, isChanged, clientDeviceTs));

    public override TrackCallBase? CreateMilestoneTrack(string? milestone, string? value, DateTime? clientDeviceTs) => Create(
        TrackApi.LogMilestone,
        json => TrackUtils.WriteMilestone(json, milestone, value, clientDeviceTs));

    public override TrackCallBase? CreateLevelTrack(int level, DateTime? clientDeviceTs) => Create(
        TrackApi.LogLevel,
        json => TrackUtils.WriteLevel(json, level, clientDeviceTs));

    /// <summary>
    /// The five neighbouring strings are passed by position, so swapping two of them still compiles
    /// but sends each to the wrong writer parameter.
    /// </summary>
    public override TrackCallBase? CreateUserAgentTrack(
        string? userAgent, string? browser, string? version, string? os, string? locale, DateTime? clientDeviceTs) => Create(
            TrackApi.LogUserAgent,
            json => TrackUtils.WriteUserAgent(json, userAgent, browser, version, os, locale, clientDeviceTs));
}
