using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

public delegate void QADECellDelegate(QADECell cell);

/// <summary>One entry of a list in the test console.</summary>
public sealed class QADECell : Component
{
    private const float Height = 112;
    private const float Gap = 7;
    private static readonly Color Sign = Color.Parse("#9c6238");

    public string id = "";
    public Label primaryLabel = null!;
    public Image embellishmentImage = null!;

    public event QADECellDelegate? OnCellSelected;

    public void OnCellSelectionButtonPushed() => OnCellSelected?.Invoke(this);

    internal static UiBuilder Build(string id, string text, Color color)
    {
        var cell = new QADECell { id = id };
        return Ui.Box(id, Styles.Cream).Wide(Gap).Height(Height).With(cell).OnClick(cell.OnCellSelectionButtonPushed).Children(
            Ui.Text(text, Styles.Body with { Color = color }).Fill(sides: 70, bottom: 8).Out(out cell.primaryLabel)
                .With<Label>(static label => (label.IsPlain, label.Alignment) = (true, TextAlignment.Left)).Shrinks(),
            Ui.Image("ui/right").Size(56, 56).Right(30).Shift(0, 4).Tint(Sign).Out(out cell.embellishmentImage));
    }

    /// <summary>A list that takes the whole room around it.</summary>
    internal static UiBuilder List(string name) =>
        Ui.Scroll(name).Fill().Column(Gap).Pad(new Insets(0, Height + Gap, 0, Gap)).With<ListEdges>();
}
