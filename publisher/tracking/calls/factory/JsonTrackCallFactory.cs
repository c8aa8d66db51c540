/*
 * Turns tracking data into JsonTrackCall objects, either from stored text or from newly written
 * fields. FromString checks the text through ParseMembers and always returns a call, even if its
 * members are null. Create serves the typed methods and can return null instead.
 */
using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Creates track calls whose fields are stored as JSON.</summary>
public partial class JsonTrackCallFactory : TrackCallFactoryBase
{
    public override TrackCallBase FromString(string? source, string? type, TrackCallTag tag) => FromString(source, type, tag, false);

    /// <summary>
    /// The source holds object members without the outer braces.
    /// </summary>
    public override TrackCallBase FromString(string? source, string? type, TrackCallTag tag, bool isAutoCollected) =>
        new JsonTrackCall(ParseMembers(source), type, tag, isAutoCollected);

    public override TrackCallBase FromString(string? source, string? type, string? batchUuid, int batchIndex, TrackCallTag tag) =>
        FromString(source, type, batchUuid, batchIndex, tag, false);

    public override TrackCallBase FromString(
        string? source, string? type, string? batchUuid, int batchIndex, TrackCallTag tag, bool isAutoCollected) =>
        new JsonTrackCall(ParseMembers(source), type, batchUuid, batchIndex, tag, isAutoCollected);

    /// <summary>Parses members of a JSON object. Returns null for invalid text, which would make the whole request unreadable.</summary>
    private static JsonFragment? ParseMembers(string? source)
    {
        // Adds the braces only for the check: "a":1 is tested as {"a":1}. The fragment then keeps
        // the source text, not the parsed dictionary.
        var isObject = Json.Deserialize($"{{{source}}}") is Dictionary<string, object?>;
        return isObject ? new JsonFragment(source) : null;
    }

    /// <summary>
    /// Runs writeFields before returning, and drops the fragment if the result is false.
    /// </summary>
    private static JsonTrackCall? Create(TrackApi api, Func<JsonFragment, bool> writeFields)
    {
        var json = new JsonFragment();
        return writeFields(json) ? new JsonTrackCall(json, api) : null;
    }
}
