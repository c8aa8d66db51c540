using System.Globalization;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Displays an amount that the player owns. Amounts from 100,000 are shortened.</summary>
internal sealed class AmountBinding : ComponentBinding<Label, int>
{
    private const int MinShortenedAmount = 100_000;

    private const int Million = 1_000_000;

    /// <summary>
    /// Displays the amount. Millions have three decimal places, so that the reward of a single order still changes the displayed amount.
    /// </summary>
    protected override void OnValueChanged(int newValue) => component.Text = newValue switch
    {
        < MinShortenedAmount => $"{newValue}",
        < Million => UiUtils.FormatGold(newValue),
        _ => string.Create(CultureInfo.InvariantCulture, $"{newValue / Million}.{newValue % Million / 1000:000}m"),
    };
}
