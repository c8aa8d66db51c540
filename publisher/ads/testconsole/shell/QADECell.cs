/*
 * Builds the entries of the slot list and reports a click on one of them through an event. Build
 * creates the component, fills its fields while it puts the elements together, and binds the click
 * to it. The console subscribes to the event afterwards and reads the id to decide what to open.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Called when a tester selects an entry.</summary>
public delegate void QADECellDelegate(QADECell cell);

/// <summary>A list entry in the test console.</summary>
public sealed class QADECell : Component
{
    private const float Height = 112;
    private const float Gap = 7;
    private static readonly Color ArrowColor = Color.Parse("#9c6238");

    /// <summary>
    /// Becomes a step in the path through the slot tree, so it must match the name of the node
    /// exactly.
    /// </summary>
    public string id = "";
    public Label primaryLabel = null!;
    public Image embellishmentImage = null!;

    public event QADECellDelegate? OnCellSelected;

    public void OnCellSelectionButtonPushed() => OnCellSelected?.Invoke(this);

    internal static UiBuilder Build(string id, string text, Color color)
    {
        // Created before the elements, because the StoreIn calls write into its fields.
        var cell = new QADECell { id = id };
        var label = Ui.Text(text, Styles.Body with { Color = color }).Fill(sides: 70, bottom: 8).StoreIn(out cell.primaryLabel).ShrinkToFit();
        cell.primaryLabel.IsPlainText = true;
        cell.primaryLabel.Alignment = TextAlignment.Left;
        return Ui.Box(id, Styles.Cream).FillWidth(Gap).Height(Height).With(cell).OnClick(cell.OnCellSelectionButtonPushed).Children(
            label,
            Ui.Image("ui/right").Size(56, 56).Right(30).Offset(0, 4).Tint(ArrowColor).StoreIn(out cell.embellishmentImage));
    }

    /// <summary>Builds a list that fills the available space.</summary>
    internal static UiBuilder List(string name) =>
        Ui.Scroll(name).Fill().Column(Gap).Padding(new Insets(0, Height + Gap, 0, Gap)).With<ListEdgeFade>();
}
