using Nexo;
using Vrelworks.Framework.Services.CRM;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using State = Vrelworks.Framework.Services.Swiftmote.SwiftmoteServiceConsts.State;

namespace Vrelworks.Orchado;

/// <summary>
/// Sets what the studio's backend stores about the player: marketing segments, attributes and decisions of moderators. The page "Studio
/// services" shows what the game receives of it.
/// </summary>
internal sealed class StandingPage : DeveloperPage
{
    private static readonly string[] States =
        [State.Clear, State.Warned, State.Muted, State.MutedPermanently, State.Banned, State.BannedPermanently];

    private string _segments = "vip, spring_farmers";
    private string _attributes = "level=7, pets=2";
    private string _group = "henhouse";
    private int _state = 1;

    public override string Name => "Standing";

    private static string PlayerId => GameServices.GetUserService().GetUserId();

    public override IEnumerable<SceneObject?> Build() =>
    [
        Ui.Heading("What marketing knows"),
        Ui.Setting("Segments", _segments, written => _segments = written),
        Ui.Buttons(3, ("Put him there", () => _ = SaveRecord("segments", PlayerId, TextParser.Parse(_segments, typeof(List<string>)))), ("Fetch his segments", FetchSegments)),
        Ui.Setting("Attributes", _attributes, written => _attributes = written),
        Ui.Buttons(3, ("Note them", () => _ = SaveRecord("attributes", PlayerId, TextParser.Parse(_attributes, typeof(Dictionary<string, string>))))),
        Ui.Heading("What moderators have decided"),
        Ui.Setting("Decision", States, _state, chosen => _state = chosen),
        Ui.Setting("Group", _group, written => _group = written),
        Ui.Buttons(3, ("About the player", () => _ = SaveDecision($"user/{PlayerId}")), ("About the group", () => _ = SaveDecision($"group/{_group}"))),
    ];

    private static Task SaveRecord(string kind, string id, object? value) => BackendControl.SendAndConfirm(
        HttpMethod.Put, $"records/{kind}/{Uri.EscapeDataString(id)}?owner={PlayerId}", value, "The studio has noted that.");

    private static void FetchSegments()
    {
        var service = ServiceUtils.LoadDependency<ICRMUserSegmentationService, CRMUserSegmentationService>();
        service.FetchUserSegments(
            () => DeveloperPanel.ShowMessage($"The player belongs to: {string.Join(", ", service.GetUserSegments().DefaultIfEmpty("nobody"))}."),
            static () => DeveloperPanel.ShowMessage("His segments could not be fetched."));
    }

    private Task SaveDecision(string id) => SaveRecord("moderation", id, new
    {
        state = States[_state],
        incidentTag = Guid.NewGuid().ToString("n"),
        reasonId = "inappropriate_name",
        expireTimestamp = new DateTimeOffset(Clock.UtcNow.AddDays(1)).ToUnixTimeSeconds(),
    });
}
