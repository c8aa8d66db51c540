using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays the price of a sale. A plus sign before the value is removed.</summary>
internal sealed class SalePriceBinding : ComponentBinding<Label, string>
{
    protected override void OnValueChanged(string? newValue) => component.Text = $"Sell <sprite name=\"coin\"> {newValue?.TrimStart('+')}";
}
