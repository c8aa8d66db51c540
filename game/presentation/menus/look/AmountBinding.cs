using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Writes how much the player has of something: exactly as long as there is room for it, shortened from then on.</summary>
internal sealed class AmountBinding : ComponentBinding<Label, int>
{
    private const int FirstShortened = 100_000;

    protected override void OnValueChanged(int newValue) =>
        component.Text = newValue < FirstShortened ? $"{newValue}" : UiUtils.FormatGold(newValue);
}
