/*
 * Manages the faults that the backend applies to requests. The page itself keeps only the selected
 * options and the text of the last loaded list. Building the page loads the active faults, and
 * adding or removing faults sends a request and then loads them again, so the list shows the
 * backend's state and not merely what was pressed. The tables of kinds and URL parts serve both
 * the controls and the description of loaded faults.
 */
using Newtonsoft.Json.Linq;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Simulates backend faults, such as slow or missing responses.</summary>
internal sealed class FaultsPage : DeveloperPage
{
    /// <summary>
    /// Kind is sent to the backend and compared with the kinds it returns, so it must match on both
    /// sides. Caption is only for display and can change freely.
    /// </summary>
    private static readonly (string Kind, string Caption)[] CommonFaults =
    [
        ("Silent", "No response"),
        ("Slow", "Slow response"),
        ("Refusing", "Request rejected"),
        ("Broken", "Incomplete response"),
        ("Lost", "Done, response lost"),
        ("Expired", "Session expired"),
    ];

    private static readonly (string Kind, string Caption)[] IdentityFaults =
    [
        ("Challenge", "Security challenge"),
        ("Captcha", "Captcha required"),
        ("Taken", "Login already in use"),
        ("Gone", "Account deleted"),
        ("TokenRefused", "Token not renewed"),
        ("Link", "Link instead of code"),
    ];

    private static readonly (string Kind, string Caption)[] TrackingFaults =
    [
        ("EventRefused", "One event rejected"),
        ("BatchRefused", "Batch rejected"),
    ];

    /// <summary>
    /// The groups of requests for which faults can be simulated. A group consists of all requests whose URL contains the given part.
    /// </summary>
    private static readonly (string Caption, string UrlPart)[] RequestGroups =
    [
        ("All requests", ""),
        ("Session", "/session"),
        ("Identities", "quenza.example/qis"),
        ("Experiments", "/optimize"),
        ("Messages", "/messaging"),
        ("Tracking", "/track"),
        ("Ads", "quenza.example/adEngine"),
        ("Privacy pins", "/compliance"),
        ("Card payments", "/iap/v3"),
        ("Card purchases only", "/iap/v3/purchases"),
        ("Studio services", "vrelworks.example"),
    ];

    /// <summary>How many requests a fault can affect. The developer selects one of these numbers, or null for all requests.</summary>
    private static readonly int?[] RepeatCounts = [null, 1, 3];

    /// <summary>
    /// A position in RequestGroups, while the next field is a position in RepeatCounts. Both are
    /// read only when a fault is added, so a new selection needs no rebuild.
    /// </summary>
    private int _requestGroupIndex;
    private int _repeatCountIndex;
    private string _activeFaults = "";

    public override string Name => "Faults";

    public override IEnumerable<SceneObject?> Build()
    {
        SafeInvoker.FireAndForget(LoadFaults());
        string[] requestCaptions = [.. RequestGroups.Select(static group => group.Caption)];

        yield return Ui.Heading("Add a fault");
        yield return Ui.Setting("Requests", requestCaptions, _requestGroupIndex, index => _requestGroupIndex = index);
        // The captions must have the same order as RepeatCounts: "Always" stands for null, "Once"
        // for 1 and "Three times" for 3.
        yield return Ui.Setting("How often", ["Always", "Once", "Three times"], _repeatCountIndex, index => _repeatCountIndex = index);
        yield return CreateFaultButtons(CommonFaults);
        yield return Ui.Heading("Only for the identity service");
        yield return CreateFaultButtons(IdentityFaults);
        yield return Ui.Heading("Only for the tracking service");
        yield return CreateFaultButtons(TrackingFaults);
        yield return Ui.Heading("Active faults");
        yield return Ui.LiveText(() => _activeFaults);
        yield return Ui.PlainText("Faults stay active when the game is restarted, until you remove them.");
        yield return Ui.Buttons(columnCount: 3, ("Remove all faults", () => SafeInvoker.FireAndForget(RemoveFaults())));
    }

    private UiBuilder CreateFaultButtons((string Kind, string Caption)[] faults)
    {
        return Ui.Buttons(columnCount: 3, [.. faults.Select(CreateAction)]);

        (string Caption, Action Run) CreateAction((string Kind, string Caption) fault) =>
            (fault.Caption, () => SafeInvoker.FireAndForget(AddFault(fault.Kind)));
    }

    private async Task AddFault(string kind)
    {
        // With "Card payments" and "Three times" selected, the button "Slow response" sends the
        // kind "Slow", the address "/iap/v3" and the number 3.
        var fault = new { kind, address = RequestGroups[_requestGroupIndex].UrlPart, times = RepeatCounts[_repeatCountIndex] };
        await BackendAdminClient.Send(HttpMethod.Post, "faults", fault);
        await LoadFaults();
    }

    private async Task RemoveFaults()
    {
        await BackendAdminClient.Send(HttpMethod.Delete, "faults");
        await LoadFaults();
    }

    private async Task LoadFaults()
    {
        var faults = await BackendAdminClient.Send(HttpMethod.Get, "faults");
        // If there is no answer, the last known list stays visible. An empty answer, in contrast,
        // is shown as "None".
        if (faults != null)
        {
            _activeFaults = faults.HasValues ? string.Join('\n', faults.Select(DescribeFault)) : "None";
        }
    }

    private static string DescribeFault(JToken fault)
    {
        // The answer's keys start with capital letters, unlike those sent by AddFault, and this
        // lookup is case-sensitive.
        var faultKind = (string?)fault["Kind"];
        var urlPart = (string?)fault["Address"] ?? "";
        var remainingCount = (int?)fault["Times"];

        // A further table of faults must be added here as well, or the list cannot find its
        // captions.
        var allFaults = CommonFaults.Concat(IdentityFaults).Concat(TrackingFaults);
        var faultCaption = allFaults.FirstOrDefault(known => known.Kind == faultKind).Caption;
        // The whole URL part must match, so "/iap/v3/purchases" is not mistaken for "/iap/v3". A
        // missing address has become an empty text and therefore means "All requests". If no group
        // matches, the default tuple has a null caption and the URL part itself is shown.
        var requestCaption = RequestGroups.FirstOrDefault(group => group.UrlPart == urlPart).Caption ?? urlPart;
        // No number means that the fault has no limit. A remaining count of 2 adds ", 2 more".
        var countText = remainingCount == null ? "" : $", {remainingCount} more";
        return $"{faultCaption}: {requestCaption}{countText}";
    }
}
