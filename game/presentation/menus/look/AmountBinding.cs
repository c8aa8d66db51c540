using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes how much the player has of something: exactly as long as there is room for it, shortened from then on.</summary>
internal sealed class AmountBinding : ComponentBinding<Label, int>
{
    private const int FirstShortened = 100_000;

    private const int Million = 1_000_000;

    /// <summary>Whoever has millions still wants to see what an order has brought.</summary>
    protected override void OnValueChanged(int newValue) => component.Text = newValue switch
    {
        < FirstShortened => $"{newValue}",
        < Million => UiUtils.FormatGold(newValue),
        _ => string.Create(CultureInfo.InvariantCulture, $"{newValue / Million}.{newValue % Million / 1000:000}m"),
    };
}
