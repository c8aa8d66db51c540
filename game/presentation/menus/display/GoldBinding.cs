using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes the player's gold: exactly as long as it fits the purse, shortened from then on.</summary>
internal sealed class GoldBinding : ComponentBinding<Label, int>
{
    private const int FirstShortened = 100_000;

    protected override void OnValueChanged(int newValue) =>
        component.Text = newValue < FirstShortened ? $"{newValue}" : UiUtils.FormatGold(newValue);
}
