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
    private int _kind = -1;

    public override string Name => "Policies";

    private static JObject Kinds => JObject.Parse(Resources.ReadText("Data/playerkinds")!);

    private static JObject Experiments => JObject.Parse(Resources.ReadText("Data/experiments")!);

    public override IEnumerable<SceneObject?> Build()
    {
        Guard.FireAndForget(Read());
        return
        [
            Ui.Heading("Who the player is"),
            Ui.Setting("He lives in", [.. Kinds.Properties().Select(static kind => kind.Name)], () => _kind, chosen => Guard.FireAndForget(Become(chosen))),
            Ui.Actions(
                3,
                ("He is too young", MakeYoung),
                ("Change the terms", static () => _ = ChangeTerms()),
                ("Where am I?", _dialogs.FindPlace)),
            Ui.Plain("All this shows at the next start of the game."),
            Ui.Heading("Dialogs"),
            Ui.Actions(3, [.. _dialogs.All.Select(static dialog => (dialog.Name, (Action)(() => Leave(dialog.Open))))]),
        ];
    }

    private static void Leave(Action then)
    {
        DeveloperPanel.Close();
        then();
    }

    /// <summary>Stores that the player is 12 or younger. This has an effect only where the game has an age gate.</summary>
    private static void MakeYoung()
    {
        var store = ServiceLocator.Instance.GetService<IPersistencyService>();
        store.SetString(Stored.PersistencyAgeGateAge, "0-12", false);
        store.SetLong(Stored.PersistencyAgeGateEntryUtcDate, new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds(), true);
        DeveloperPanel.Say("The player has said that he is 12 at most. In the United Kingdom he is held now.");
    }

    private static Task ChangeTerms() => BackendControl.Move(
        HttpMethod.Put, "records/terms/changed", new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds(), "The terms have changed. Who has accepted them before is asked again.");

    /// <summary>
    /// Returns the variants of all experiments that a kind of player needs in the backend. Experiments that do not differ for this kind
    /// have their default variants.
    /// </summary>
    private static IEnumerable<(string Experiment, JToken Variants)> WishesOf(JProperty kind)
    {
        var (kinds, usual) = (Kinds, Experiments);
        return kinds.Properties().SelectMany(static other => ((JObject)other.Value).Properties()).Select(static other => other.Name).Distinct().Select(
            experiment => (experiment, kind.Value[experiment] is { } variant ? new JObject { ["variants"] = new JArray(variant) } : usual[experiment]!));
    }

    /// <summary>
    /// Detects which kind of player the backend is currently set up for. It may have been set up in an earlier run. No kind is selected if
    /// the experiments match none.
    /// </summary>
    private async Task Read()
    {
        if (await BackendControl.Ask(HttpMethod.Get, "records/experiments") is JArray records)
        {
            var (kept, usual) = (records.ToDictionary(static record => (string)record["id"]!, static record => record["value"]!), Experiments);
            _kind = Kinds.Properties().ToList().FindIndex(kind => WishesOf(kind).All(
                wish => JToken.DeepEquals(kept.GetValueOrDefault(wish.Experiment) ?? usual[wish.Experiment], wish.Variants)));
        }
    }

    private async Task Become(int chosen)
    {
        var before = _kind;
        _kind = chosen;
        var kind = Kinds.Properties().ElementAt(chosen);
        foreach (var (experiment, variants) in WishesOf(kind))
        {
            if (await BackendControl.Ask(HttpMethod.Put, $"records/experiments/{experiment}", variants) == null)
            {
                _kind = before;
                return;
            }
        }

        DeveloperPanel.Say($"For the rules the player is now: {kind.Name}.");
    }
}
