using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays text, and hides its label while the text is blank.</summary>
internal sealed class OptionalTextBinding : ComponentBinding<Label, string>
{
    protected override bool UpdatesWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        component.Text = newValue ?? "";
        Object.SetActive(!string.IsNullOrWhiteSpace(newValue));
    }
}
