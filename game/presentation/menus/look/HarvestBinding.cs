using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays whether an item can be harvested, with an image of the harvester if it can. Hidden while the text is blank.</summary>
internal sealed class HarvestBinding : ComponentBinding<Label, string>
{
    private const string Ready = "Harvestable";

    protected override bool FollowsWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        var text = newValue ?? "";
        var isReady = text.StartsWith(Ready, StringComparison.Ordinal);
        component.Text = isReady ? $"<sprite name=\"harvester\"> {text}" : text;
        Object.SetActive(!string.IsNullOrWhiteSpace(text));
    }
}
