namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Creates track calls. The "Create" methods return null if an argument is invalid.</summary>
/// <remarks>By default, overloads with additional parameters ignore those parameters and call the shorter overload.</remarks>
public abstract partial class TrackCallFactoryBase
{
    /// <summary>Recreates a call from the string returned by <see cref="TrackCallBase.SerializeData"/>.</summary>
    /// <remarks>If the string is damaged, the returned call is invalid.</remarks>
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
