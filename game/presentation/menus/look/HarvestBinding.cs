using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Displays the status of an item. The status "Harvestable" is preceded by an image of the harvester. Hidden while the text is blank.
/// </summary>
internal sealed class HarvestBinding : ComponentBinding<Label, string>
{
    private const string ReadyPrefix = "Harvestable";

    protected override bool UpdatesWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        var text = newValue ?? "";
        var isReady = text.StartsWith(ReadyPrefix, StringComparison.Ordinal);
        component.Text = isReady ? $"<sprite name=\"harvester\"> {text}" : text;
        Object.SetActive(!string.IsNullOrWhiteSpace(text));
    }
}
