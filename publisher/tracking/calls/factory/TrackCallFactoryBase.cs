namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Makes legacy calls; none when what they were to say is refused. The longer forms fall back on the shorter ones and leave out what
/// these do not know.
/// </summary>
public abstract partial class TrackCallFactoryBase
{
    /// <summary>Makes a call again from what <see cref="TrackCallBase.SerializeData"/> gave.</summary>
    public abstract TrackCallBase? FromString(string? source, string? type, TrackCallTag tag);

    public virtual TrackCallBase? FromString(string? source, string? type, TrackCallTag tag, bool isAutoCollected) =>
        FromString(source, type, tag);

    public abstract TrackCallBase? FromString(string? source, string? type, string? batchUuid, int batchIndex, TrackCallTag tag);

    public virtual TrackCallBase? FromString(
        string? source, string? type, string? batchUuid, int batchIndex, TrackCallTag tag, bool isAutoCollected) =>
        FromString(source, type, batchUuid, batchIndex, tag);

    public abstract TrackCallBase? CreateCountTrack(
        string? counter,
        long? value,
        Taxonomy? taxonomy,
        string? attribute,
        bool? sampleByUser,
        double? sampleRate,
        DateTime? overrideFromTime,
        string? overrideAppId);

    public abstract TrackCallBase? CreateCountDetailTrack(
        string?[]? stringValues, int[]? numberValues, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreatePerfTrack(
        PerfMetric metric, int? value, Taxonomy? taxonomy, bool? sampleByUser, double? sampleRate, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateLanguageTrack(
        string? language, int? value1, int? value2, Taxonomy? taxonomy, bool? isChanged, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateMilestoneTrack(string? milestone, string? value, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateLevelTrack(int level, DateTime? clientDeviceTs);

    public abstract TrackCallBase? CreateUserAgentTrack(
        string? userAgent, string? browser, string? version, string? os, string? locale, DateTime? clientDeviceTs);
}
