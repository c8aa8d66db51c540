using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays a name or caption with a capital first letter.</summary>
internal sealed class CapitalizedTextBinding : ComponentBinding<Label, string>
{
    public static string Capitalize(string? text) => string.IsNullOrEmpty(text) ? "" : char.ToUpperInvariant(text[0]) + text[1..];

    protected override void OnValueChanged(string? newValue) => component.Text = Capitalize(newValue);
}
