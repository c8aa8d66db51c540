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

    private static string Player => GameServices.GetUserService().GetUserId();

    public override IEnumerable<SceneObject?> Build() =>
    [
        Ui.Heading("What marketing knows"),
        Ui.Setting("Segments", _segments, written => _segments = written),
        Ui.Actions(3, ("Put him there", () => _ = Put("segments", Player, TextValue.Read(_segments, typeof(List<string>)))), ("Fetch his segments", Fetch)),
        Ui.Setting("Attributes", _attributes, written => _attributes = written),
        Ui.Actions(3, ("Note them", () => _ = Put("attributes", Player, TextValue.Read(_attributes, typeof(Dictionary<string, string>))))),
        Ui.Heading("What moderators have decided"),
        Ui.Setting("Decision", States, _state, chosen => _state = chosen),
        Ui.Setting("Group", _group, written => _group = written),
        Ui.Actions(3, ("About the player", () => _ = Decide($"user/{Player}")), ("About the group", () => _ = Decide($"group/{_group}"))),
    ];

    private static Task Put(string kind, string id, object? value) => BackendControl.Move(
        HttpMethod.Put, $"records/{kind}/{Uri.EscapeDataString(id)}?owner={Player}", value, "The studio has noted that.");

    private static void Fetch()
    {
        var service = ServiceUtils.LoadDependency<ICRMUserSegmentationService, CRMUserSegmentationService>();
        service.FetchUserSegments(
            () => DeveloperPanel.Say($"The player belongs to: {string.Join(", ", service.GetUserSegments().DefaultIfEmpty("nobody"))}."),
            static () => DeveloperPanel.Say("His segments could not be fetched."));
    }

    private Task Decide(string id) => Put("moderation", id, new
    {
        state = States[_state],
        incidentTag = Guid.NewGuid().ToString("n"),
        reasonId = "inappropriate_name",
        expireTimestamp = new DateTimeOffset(Clock.UtcNow.AddDays(1)).ToUnixTimeSeconds(),
    });
}
