using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays an amount that the player owns. Amounts from 100,000 are shortened.</summary>
internal sealed class AmountBinding : ComponentBinding<Label, int>
{
    private const int MinShortenedAmount = 100_000;

    private const int Million = 1_000_000;

    /// <summary>Displays the amount. Millions keep three decimal places, so that the reward of an order remains visible.</summary>
    protected override void OnValueChanged(int newValue) => component.Text = newValue switch
    {
        < MinShortenedAmount => $"{newValue}",
        < Million => UiUtils.FormatGold(newValue),
        _ => string.Create(CultureInfo.InvariantCulture, $"{newValue / Million}.{newValue % Million / 1000:000}m"),
    };
}
