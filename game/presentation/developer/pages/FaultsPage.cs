using Newtonsoft.Json.Linq;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Simulates faults of the backend, such as slow or missing responses.</summary>
internal sealed class FaultsPage : DeveloperPage
{
    private static readonly (string Kind, string Caption)[] CommonFaults =
    [
        ("Silent", "No answer"),
        ("Slow", "Late answer"),
        ("Refusing", "Refusal"),
        ("Broken", "Half an answer"),
        ("Lost", "Done, answer lost"),
        ("Expired", "Expired session"),
    ];

    private static readonly (string Kind, string Caption)[] IdentityFaults =
    [
        ("Challenge", "Another proof wanted"),
        ("Captcha", "Captcha wanted"),
        ("Taken", "Login is taken"),
        ("Gone", "Account is gone"),
        ("TokenRefused", "No new token"),
        ("Link", "Link, not a code"),
    ];

    private static readonly (string Kind, string Caption)[] TrackingFaults =
    [
        ("EventRefused", "An event refused"),
        ("BatchRefused", "A batch refused"),
    ];

    /// <summary>Groups of requests, each with a part of the URL that identifies them.</summary>
    private static readonly (string Caption, string Address)[] RequestGroups =
    [
        ("All requests", ""),
        ("The session", "/session"),
        ("Identities", "quenza.example/qis"),
        ("Experiments", "/optimize"),
        ("Messages", "/messaging"),
        ("Tracking", "/track"),
        ("Ads", "quenza.example/adEngine"),
        ("Privacy pins", "/compliance"),
        ("Card payments", "/iap/v3"),
        ("The payment itself", "/iap/v3/purchases"),
        ("The studio's services", "vrelworks.example"),
    ];

    private static readonly int?[] RepeatCounts = [null, 1, 3];

    private int _requestGroup;
    private int _repeatCount;
    private string _activeFaults = "";

    public override string Name => "Faults";

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(LoadFaults());
        yield return Ui.Heading("What goes wrong");
        yield return Ui.Setting("For", [.. RequestGroups.Select(static row => row.Caption)], _requestGroup, chosen => _requestGroup = chosen);
        yield return Ui.Setting("How often", ["Always", "Once", "Three times"], _repeatCount, chosen => _repeatCount = chosen);
        yield return CreateFaultButtons(CommonFaults);
        yield return Ui.Heading("At the identity service");
        yield return CreateFaultButtons(IdentityFaults);
        yield return Ui.Heading("At the tracking service");
        yield return CreateFaultButtons(TrackingFaults);
        yield return Ui.Heading("At present");
        yield return Ui.LiveText(() => _activeFaults);
        yield return Ui.PlainText("What goes wrong also meets the next starts of the game, until all is well again.");
        yield return Ui.Buttons(3, ("All is well again", () => Guard.FireAndForget(SendCommand(HttpMethod.Delete, null))));
    }

    private UiBuilder CreateFaultButtons((string Kind, string Caption)[] faults) => Ui.Buttons(
        3, [.. faults.Select(fault => (fault.Caption, (Action)(() => Guard.FireAndForget(SendCommand(HttpMethod.Post, fault.Kind)))))]);

    private async Task SendCommand(HttpMethod method, string? kind)
    {
        await BackendControl.Send(method, "faults", kind == null ? null : new { kind, address = RequestGroups[_requestGroup].Address, times = RepeatCounts[_repeatCount] });
        await LoadFaults();
    }

    private async Task LoadFaults()
    {
        if (await BackendControl.Send(HttpMethod.Get, "faults") is { } faults)
        {
            _activeFaults = faults.HasValues ? string.Join('\n', faults.Select(Describe)) : "The servers do what they should.";
        }
    }

    private static string Describe(JToken fault)
    {
        var caption = CommonFaults.Concat(IdentityFaults).Concat(TrackingFaults).FirstOrDefault(known => known.Kind == (string?)fault["Kind"]).Caption;
        var address = (string?)fault["Address"] ?? "";
        var times = (int?)fault["Times"];
        return $"{caption}: {RequestGroups.FirstOrDefault(known => known.Address == address).Caption ?? address}{(times == null ? "" : $", {times} more")}";
    }
}
