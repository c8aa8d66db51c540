using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes what a sale brings, which some know with a plus before it.</summary>
internal sealed class SaleBinding : ComponentBinding<Label, string>
{
    protected override void OnValueChanged(string? newValue) => component.Text = $"Sell <sprite name=\"coin\"> {newValue?.TrimStart('+')}";
}
