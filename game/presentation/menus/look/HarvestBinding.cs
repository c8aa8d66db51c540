using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays whether an item can be harvested, with an image of the harvester if it can. Hidden while the text is blank.</summary>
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
