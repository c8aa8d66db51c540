using Newtonsoft.Json.Linq;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Simulates faults of the backend, such as slow or missing responses.</summary>
internal sealed class FaultsPage : DeveloperPage
{
    private static readonly (string Kind, string Caption)[] Everywhere =
    [
        ("Silent", "No answer"),
        ("Slow", "Late answer"),
        ("Refusing", "Refusal"),
        ("Broken", "Half an answer"),
        ("Lost", "Done, answer lost"),
        ("Expired", "Expired session"),
    ];

    private static readonly (string Kind, string Caption)[] OfIdentities =
    [
        ("Challenge", "Another proof wanted"),
        ("Captcha", "Captcha wanted"),
        ("Taken", "Login is taken"),
        ("Gone", "Account is gone"),
        ("TokenRefused", "No new token"),
        ("Link", "Link, not a code"),
    ];

    private static readonly (string Kind, string Caption)[] OfTracking =
    [
        ("EventRefused", "An event refused"),
        ("BatchRefused", "A batch refused"),
    ];

    /// <summary>Groups of requests, each with a part of the URL that identifies them.</summary>
    private static readonly (string Caption, string Address)[] Requests =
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

    private static readonly int?[] Times = [null, 1, 3];

    private int _requests;
    private int _times;
    private string _present = "";

    public override string Name => "Faults";

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(Read());
        yield return Ui.Heading("What goes wrong");
        yield return Ui.Setting("For", [.. Requests.Select(static row => row.Caption)], _requests, chosen => _requests = chosen);
        yield return Ui.Setting("How often", ["Always", "Once", "Three times"], _times, chosen => _times = chosen);
        yield return Actions(Everywhere);
        yield return Ui.Heading("At the identity service");
        yield return Actions(OfIdentities);
        yield return Ui.Heading("At the tracking service");
        yield return Actions(OfTracking);
        yield return Ui.Heading("At present");
        yield return Ui.Live(() => _present);
        yield return Ui.Plain("What goes wrong also meets the next starts of the game, until all is well again.");
        yield return Ui.Actions(3, ("All is well again", () => Guard.FireAndForget(Change(HttpMethod.Delete, null))));
    }

    private UiBuilder Actions((string Kind, string Caption)[] faults) => Ui.Actions(
        3, [.. faults.Select(fault => (fault.Caption, (Action)(() => Guard.FireAndForget(Change(HttpMethod.Post, fault.Kind)))))]);

    private async Task Change(HttpMethod method, string? kind)
    {
        await BackendControl.Ask(method, "faults", kind == null ? null : new { kind, address = Requests[_requests].Address, times = Times[_times] });
        await Read();
    }

    private async Task Read()
    {
        if (await BackendControl.Ask(HttpMethod.Get, "faults") is { } faults)
        {
            _present = faults.HasValues ? string.Join('\n', faults.Select(Describe)) : "The servers do what they should.";
        }
    }

    private static string Describe(JToken fault)
    {
        var caption = Everywhere.Concat(OfIdentities).Concat(OfTracking).FirstOrDefault(known => known.Kind == (string?)fault["Kind"]).Caption;
        var address = (string?)fault["Address"] ?? "";
        var times = (int?)fault["Times"];
        return $"{caption}: {Requests.FirstOrDefault(known => known.Address == address).Caption ?? address}{(times == null ? "" : $", {times} more")}";
    }
}
