using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>
/// Arranges the buttons of a dialog in a row. If they do not fit, arranges them in a column with the last button at the top.
/// </summary>
/// <remarks>The required space depends on the language, because translated captions can be much longer.</remarks>
internal sealed class DialogButtons : Component
{
    private const float Gap = 30;
    private const float CaptionMargin = 80;

    /// <summary>The button that the dialog recommends: the last one in a row, or the top one in a column.</summary>
    public Pressable? RecommendedButton { get; private set; }

    private float AvailableWidth => Object.Get<UiTransform>()!.Size.X;

    protected override void OnCreated()
    {
        var buttons = Object.Children.Select(static button => button.Get<UiTransform>()!).ToArray();
        RecommendedButton = buttons[^1].Object.Get<Pressable>();

        var widths = Array.ConvertAll(buttons, static button => button.Size.X);
        var maxWidth = widths.Max();
        var totalGap = (buttons.Length - 1) * Gap;
        if (widths.Sum() + totalGap > AvailableWidth)
        {
            ArrangeInColumn(buttons);
            return;
        }

        // If possible, all buttons have the same width.
        var canHaveSameWidth = (maxWidth * buttons.Length) + totalGap <= AvailableWidth;
        if (canHaveSameWidth)
        {
            foreach (var button in buttons)
            {
                button.FitsContentWidth = false;
                button.SizeDelta = new Vector2(maxWidth, 0);
            }
        }

        Object.Add(new Row { Gap = Gap, StretchesChildren = true });
    }

    private void ArrangeInColumn(UiTransform[] buttons)
    {
        // The recommended button is the last one in a row, but belongs at the top of a column. Moving each button to the front reverses
        // their order.
        foreach (var button in buttons)
        {
            button.Object.MakeFirstSibling();
        }

        foreach (var caption in Object.GetAllInChildren<Label>(includeInactive: true))
        {
            caption.UiTransform.MaxWidth = AvailableWidth - CaptionMargin;
            caption.Wraps = true;
            caption.BalancesLines = true;
        }

        Object.Add(new Column { Gap = Gap / 2, StretchesChildren = true });
    }
}
