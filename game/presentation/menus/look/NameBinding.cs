/*
 * Upper-cases only the first character, by invariant rules, keeps the rest, and shows null as
 * empty text.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes a name with a capital.</summary>
internal sealed class NameBinding : ComponentBinding<Label, string>
{
    protected override void OnValueChanged(string? newValue) =>
        component.Text = string.IsNullOrEmpty(newValue) ? "" : char.ToUpperInvariant(newValue[0]) + newValue[1..];
}
