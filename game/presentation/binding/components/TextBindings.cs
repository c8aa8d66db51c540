using System.Globalization;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Sets the text of a label.</summary>
public sealed class TextBinding : ComponentBinding<Label, string>
{
    protected override void OnValueChanged(string? newValue) => component.Text = newValue ?? "";
}

/// <summary>Sets the text of a label, using a format string.</summary>
public sealed class TextMeshBinding : ComponentBinding<Label, string>
{
    /// <summary>The format string, with {0} for the value.</summary>
    public string format = "{0}";

    protected override void OnValueChanged(string? newValue) =>
        component.Text = string.Format(CultureInfo.InvariantCulture, format, newValue);
}

/// <summary>Sets the colour of a label.</summary>
public sealed class TextColorBinding : ComponentBinding<Label, Color>
{
    protected override void OnValueChanged(Color newValue) => component.Color = newValue;
}
