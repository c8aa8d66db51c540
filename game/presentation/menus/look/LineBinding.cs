using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes a text with a capital, and takes its label away while the text is blank.</summary>
internal sealed class LineBinding : ComponentBinding<Label, string>
{
    protected override bool FollowsWhileHidden => true;

    protected override void OnValueChanged(string? newValue)
    {
        component.Text = NameBinding.Capitalise(newValue);
        Object.SetActive(!string.IsNullOrWhiteSpace(newValue));
    }
}
