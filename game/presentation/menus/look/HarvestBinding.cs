using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes whether something can be harvested, and shows with what.</summary>
internal sealed class HarvestBinding : ComponentBinding<Label, string>
{
    private const string Ready = "Harvestable";

    protected override bool FollowsWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        var isReady = newValue?.StartsWith(Ready, StringComparison.Ordinal) == true;
        component.Text = isReady ? $"<sprite name=\"harvester\"> {newValue}" : newValue ?? "";
        Object.SetActive(!string.IsNullOrWhiteSpace(newValue));
    }
}
