using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Makes calls whose fields are JSON.</summary>
public partial class JsonTrackCallFactory : TrackCallFactoryBase
{
    public override TrackCallBase FromString(string? source, string? type, TrackCallTag tag) => FromString(source, type, tag, false);

    public override TrackCallBase FromString(string? source, string? type, TrackCallTag tag, bool isAutoCollected) =>
        new JsonTrackCall(Read(source), type, tag, isAutoCollected);

    public override TrackCallBase FromString(string? source, string? type, string? batchUuid, int batchIndex, TrackCallTag tag) =>
        FromString(source, type, batchUuid, batchIndex, tag, false);

    public override TrackCallBase FromString(
        string? source, string? type, string? batchUuid, int batchIndex, TrackCallTag tag, bool isAutoCollected) =>
        new JsonTrackCall(Read(source), type, batchUuid, batchIndex, tag, isAutoCollected);

    /// <summary>None for a text that would spoil the whole request in which it is sent.</summary>
    private static JsonFragment? Read(string? source) =>
        Json.Deserialize($"{{{source}}}") is Dictionary<string, object?> ? new JsonFragment(source) : null;

    private static JsonTrackCall? Create(TrackApi api, Func<JsonFragment, bool> write)
    {
        var json = new JsonFragment();
        return write(json) ? new JsonTrackCall(json, api) : null;
    }
}
