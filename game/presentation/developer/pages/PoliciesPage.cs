using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Stored = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Orchado;

/// <summary>Lets developers choose which privacy laws apply to the player, and open each policy dialog.</summary>
internal sealed class PoliciesPage : DeveloperPage
{
    private readonly PolicyDialogs _dialogs = new();

    /// <summary>The index of the current entry in <see cref="LocationPresets"/>, or -1 if it is unknown.</summary>
    private int _selectedPresetIndex = -1;

    public override string Name => "Policies";

    /// <summary>
    /// Maps each simulated location, such as "United Kingdom", to the experiment variants that turn on the matching privacy rules.
    /// </summary>
    private static JObject LocationPresets => JObject.Parse(Resources.ReadText("Data/playerkinds")!);

    /// <summary>All experiments with their default variants.</summary>
    private static JObject DefaultExperiments => JObject.Parse(Resources.ReadText("Data/experiments")!);

    public override IEnumerable<SceneObject?> Build()
    {
        SafeInvoker.FireAndForget(DetectPreset());
        string[] presetNames = [.. LocationPresets.Properties().Select(static preset => preset.Name)];
        return
        [
            Ui.Heading("Player"),
            Ui.Setting("Location", presetNames, () => _selectedPresetIndex, index => SafeInvoker.FireAndForget(SelectPreset(index))),
            Ui.Buttons(
                columnCount: 3,
                ("Set the age to 0-12", SetUnderage),
                ("Change the terms", static () => _ = ChangeTerms()),
                ("Find the location", _dialogs.ShowLocation)),
            Ui.PlainText("These settings take effect at the next start of the game."),
            Ui.Heading("Dialogs"),
            Ui.Buttons(
                columnCount: 3, [.. _dialogs.All.Select(static dialog => (dialog.Name, (Action)(() => CloseConsoleAndRun(dialog.Open))))]),
        ];
    }

    /// <summary>Stores that the player is 12 or younger. This has an effect only where the game has an age gate.</summary>
    private static void SetUnderage()
    {
        var store = ServiceLocator.Instance.GetService<IPersistencyService>();
        store.SetString(Stored.PersistencyAgeGateAge, "0-12", false);
        store.SetLong(Stored.PersistencyAgeGateEntryUtcDate, new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds(), true);
        DeveloperPanel.ShowMessage("The player is 12 or younger. In the United Kingdom, the age gate stops them now.");
    }

    private static Task ChangeTerms() => BackendAdminClient.SendAndShowSuccess(
        HttpMethod.Put,
        "records/terms/changed",
        new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds(),
        "The terms have changed. Players who accepted the old terms have to accept the new ones.");

    /// <summary>
    /// Returns the definitions of all experiments that simulate a location. Experiments that do not matter for this location have their
    /// default definition.
    /// </summary>
    private static IEnumerable<(string Name, JToken Definition)> GetExperiments(JProperty preset)
    {
        var defaultExperiments = DefaultExperiments;
        var experimentNames = LocationPresets.Properties()
            .SelectMany(static anyPreset => ((JObject)anyPreset.Value).Properties())
            .Select(static experiment => experiment.Name)
            .Distinct();
        foreach (var experimentName in experimentNames)
        {
            var requiredVariant = preset.Value[experimentName];
            yield return requiredVariant == null
                ? (experimentName, defaultExperiments[experimentName]!)
                : (experimentName, new JObject { ["variants"] = new JArray(requiredVariant) });
        }
    }

    /// <summary>
    /// Selects the location that the backend already simulates, because an earlier run may have set it. Selects none if no preset
    /// matches the backend's experiments.
    /// </summary>
    private async Task DetectPreset()
    {
        if (await BackendAdminClient.Send(HttpMethod.Get, "records/experiments") is not JArray records)
        {
            return;
        }

        var defaultExperiments = DefaultExperiments;
        var storedExperiments = records.ToDictionary(static record => (string)record["id"]!, static record => record["value"]!);
        _selectedPresetIndex = LocationPresets.Properties().ToList().FindIndex(preset => GetExperiments(preset).All(IsInEffect));

        bool IsInEffect((string Name, JToken Definition) requiredExperiment)
        {
            var (name, requiredDefinition) = requiredExperiment;
            var currentDefinition = storedExperiments.GetValueOrDefault(name) ?? defaultExperiments[name];
            return JToken.DeepEquals(currentDefinition, requiredDefinition);
        }
    }

    private async Task SelectPreset(int presetIndex)
    {
        var previousPresetIndex = _selectedPresetIndex;
        _selectedPresetIndex = presetIndex;
        var preset = LocationPresets.Properties().ElementAt(presetIndex);
        foreach (var (name, definition) in GetExperiments(preset))
        {
            var response = await BackendAdminClient.Send(HttpMethod.Put, $"records/experiments/{name}", definition);
            if (response == null)
            {
                _selectedPresetIndex = previousPresetIndex;
                return;
            }
        }

        DeveloperPanel.ShowMessage($"The policies for this player are now: {preset.Name}.");
    }
}
