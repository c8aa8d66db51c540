using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes a text, and takes its label away while that is blank.</summary>
internal sealed class LineBinding : ComponentBinding<Label, string>
{
    protected override bool FollowsWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        component.Text = newValue ?? "";
        Object.SetActive(!string.IsNullOrWhiteSpace(newValue));
    }
}
