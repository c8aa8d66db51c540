using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Displays how much gold the player receives for an item, on the button that sells the item. Removes the plus sign before the value.
/// </summary>
internal sealed class SalePriceBinding : ComponentBinding<Label, string>
{
    protected override void OnValueChanged(string? newValue) => component.Text = $"Sell <sprite name=\"coin\"> {newValue?.TrimStart('+')}";
}
