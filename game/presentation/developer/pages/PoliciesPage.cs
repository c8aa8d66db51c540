using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Stored = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Orchado;

/// <summary>Chooses which privacy laws apply to the player, and shows each policy dialog.</summary>
internal sealed class PoliciesPage : DeveloperPage
{
    private readonly PolicyDialogs _dialogs = new();
    private int _selectedKind = -1;

    public override string Name => "Policies";

    private static JObject PlayerKinds => JObject.Parse(Resources.ReadText("Data/playerkinds")!);

    private static JObject DefaultExperiments => JObject.Parse(Resources.ReadText("Data/experiments")!);

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(DetectKind());
        return
        [
            Ui.Heading("Who the player is"),
            Ui.Setting("He lives in", [.. PlayerKinds.Properties().Select(static kind => kind.Name)], () => _selectedKind, chosen => Guard.FireAndForget(SelectKind(chosen))),
            Ui.Buttons(
                3,
                ("He is too young", SetUnderage),
                ("Change the terms", static () => _ = ChangeTerms()),
                ("Where am I?", _dialogs.FindLocation)),
            Ui.PlainText("All this shows at the next start of the game."),
            Ui.Heading("Dialogs"),
            Ui.Buttons(3, [.. _dialogs.All.Select(static dialog => (dialog.Name, (Action)(() => Leave(dialog.Open))))]),
        ];
    }

    private static void Leave(Action then)
    {
        DeveloperPanel.Close();
        then();
    }

    /// <summary>Stores that the player is 12 or younger. This has an effect only where the game has an age gate.</summary>
    private static void SetUnderage()
    {
        var store = ServiceLocator.Instance.GetService<IPersistencyService>();
        store.SetString(Stored.PersistencyAgeGateAge, "0-12", false);
        store.SetLong(Stored.PersistencyAgeGateEntryUtcDate, new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds(), true);
        DeveloperPanel.ShowMessage("The player has said that he is 12 at most. In the United Kingdom he is held now.");
    }

    private static Task ChangeTerms() => BackendControl.SendAndConfirm(
        HttpMethod.Put, "records/terms/changed", new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds(), "The terms have changed. Who has accepted them before is asked again.");

    /// <summary>
    /// Returns the variants of all experiments that a kind of player needs in the backend. Experiments that do not differ for this kind
    /// have their default variants.
    /// </summary>
    private static IEnumerable<(string Experiment, JToken Variants)> GetVariants(JProperty kind)
    {
        var (kinds, usual) = (PlayerKinds, DefaultExperiments);
        return kinds.Properties().SelectMany(static other => ((JObject)other.Value).Properties()).Select(static other => other.Name).Distinct().Select(
            experiment => (experiment, kind.Value[experiment] is { } variant ? new JObject { ["variants"] = new JArray(variant) } : usual[experiment]!));
    }

    /// <summary>
    /// Detects which kind of player the backend is currently set up for. It may have been set up in an earlier run. No kind is selected if
    /// the experiments match none.
    /// </summary>
    private async Task DetectKind()
    {
        if (await BackendControl.Send(HttpMethod.Get, "records/experiments") is JArray records)
        {
            var (kept, usual) = (records.ToDictionary(static record => (string)record["id"]!, static record => record["value"]!), DefaultExperiments);
            _selectedKind = PlayerKinds.Properties().ToList().FindIndex(kind => GetVariants(kind).All(
                wish => JToken.DeepEquals(kept.GetValueOrDefault(wish.Experiment) ?? usual[wish.Experiment], wish.Variants)));
        }
    }

    private async Task SelectKind(int chosen)
    {
        var before = _selectedKind;
        _selectedKind = chosen;
        var kind = PlayerKinds.Properties().ElementAt(chosen);
        foreach (var (experiment, variants) in GetVariants(kind))
        {
            if (await BackendControl.Send(HttpMethod.Put, $"records/experiments/{experiment}", variants) == null)
            {
                _selectedKind = before;
                return;
            }
        }

        DeveloperPanel.ShowMessage($"For the rules the player is now: {kind.Name}.");
    }
}
