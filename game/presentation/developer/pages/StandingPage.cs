/*
 * Sends test data about the signed-in player to the backend, one record for each button press. The
 * fields hold what the developer has typed, starting with usable samples, and nothing is sent
 * before a button is pressed. Segments and attributes are first parsed from text into a
 * collection, while a moderation decision is built from the chosen state. Both paths end in
 * SaveRecord, which writes the record and shows the result. Fetching segments goes through the
 * game's own segmentation service instead.
 */
using Nexo;
using Vrelworks.Framework.Services.CRM;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using State = Vrelworks.Framework.Services.Swiftmote.SwiftmoteServiceConsts.State;

namespace Vrelworks.Orchado;

/// <summary>
/// Sets what the studio's backend stores about the player: marketing segments, attributes and moderators' decisions. The page "Studio
/// services" shows which of this data the game receives.
/// </summary>
internal sealed class StandingPage : DeveloperPage
{
    /// <summary>
    /// The setting stores a position in this array, and SaveDecision uses it to look up the state.
    /// The initial index 1 therefore selects State.Warned, and reordering the entries changes that
    /// default.
    /// </summary>
    private static readonly string[] States =
        [State.Clear, State.Warned, State.Muted, State.MutedPermanently, State.Banned, State.BannedPermanently];

    private string _segments = "vip, spring_farmers";
    private string _attributes = "level=7, pets=2";
    private string _group = "henhouse";
    private int _stateIndex = 1;

    public override string Name => "Standing";

    private static string PlayerId => GameServices.GetUserService().GetUserId();

    public override IEnumerable<SceneObject?> Build() =>
    [
        Ui.Heading("Marketing"),
        Ui.Setting("Segments", _segments, segments => _segments = segments),
        Ui.Buttons(columnCount: 3, ("Save the segments", SaveSegments), ("Fetch the segments", FetchSegments)),
        Ui.Setting("Attributes", _attributes, attributes => _attributes = attributes),
        Ui.Buttons(columnCount: 3, ("Save the attributes", SaveAttributes)),
        Ui.Heading("Moderation"),
        Ui.Setting("Decision", States, _stateIndex, index => _stateIndex = index),
        Ui.Setting("Group", _group, group => _group = group),
        Ui.Buttons(
            columnCount: 3,
            ("Apply to the player", () => _ = SaveDecision($"user/{PlayerId}")),
            ("Apply to the group", () => _ = SaveDecision($"group/{_group}"))),
    ];

    private void SaveSegments() => SaveCollection<List<string>>("segments", _segments);

    private void SaveAttributes() => SaveCollection<Dictionary<string, string>>("attributes", _attributes);

    /// <summary>Saves the entered list or dictionary, or an empty one if the text is empty. Shows a message if the text is invalid.</summary>
    private static void SaveCollection<T>(string kind, string text)
        where T : new()
    {
        // The text is parsed before SaveRecord is called, so invalid input sends no request.
        try
        {
            _ = SaveRecord(kind, PlayerId, ValueParser.Parse(text, typeof(T)) ?? new T());
        }
        catch (FormatException e)
        {
            DeveloperPanel.ShowMessage(e.Message);
        }
    }

    /// <summary>
    /// Each call creates a new incident tag, so applying the same state twice gives two distinct
    /// incidents. The expiry is one day ahead in Unix seconds, whichever state is chosen.
    /// </summary>
    private Task SaveDecision(string id) => SaveRecord("moderation", id, new
    {
        state = States[_stateIndex],
        incidentTag = Guid.NewGuid().ToString("n"),
        reasonId = "inappropriate_name",
        expireTimestamp = new DateTimeOffset(Clock.UtcNow.AddDays(1)).ToUnixTimeSeconds(),
    });

    /// <summary>
    /// The ID is escaped because it can contain a slash: "group/henhouse" becomes
    /// "group%2Fhenhouse" and stays a single path segment. The owner is the current player, even if
    /// the ID names a group.
    /// </summary>
    private static Task SaveRecord(string kind, string id, object? value) => BackendAdminClient.SendAndShowSuccess(
        HttpMethod.Put, $"records/{kind}/{Uri.EscapeDataString(id)}?owner={PlayerId}", value, "The backend has saved the change.");

    private static void FetchSegments()
    {
        var service = ServiceUtils.LoadDependency<ICRMUserSegmentationService, CRMUserSegmentationService>();
        // The segments are read only in the success callback. An empty result is shown as "none".
        service.FetchUserSegments(
            () => DeveloperPanel.ShowMessage($"The player's segments: {string.Join(", ", service.GetUserSegments().DefaultIfEmpty("none"))}."),
            static () => DeveloperPanel.ShowMessage("The player's segments could not be fetched."));
    }
}
