using System.Globalization;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Writes a text.</summary>
public sealed class TextBinding : ComponentBinding<Label, string>
{
    protected override void OnValueChanged(string? newValue) => component.Text = newValue ?? "";
}

/// <summary>Writes a text into a longer one.</summary>
public sealed class TextMeshBinding : ComponentBinding<Label, string>
{
    /// <summary>The longer text, with {0} for the value.</summary>
    public string format = "{0}";

    protected override void OnValueChanged(string? newValue) => component.Text = string.Format(CultureInfo.InvariantCulture, format, newValue);
}

/// <summary>Colours a text.</summary>
public sealed class TextColorBinding : ComponentBinding<Label, Color>
{
    protected override void OnValueChanged(Color newValue) => component.Color = newValue;
}
