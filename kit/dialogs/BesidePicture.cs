using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Moves a dialog to the right half of a wide window while an image occupies the left half; see <see cref="Halves"/>.</summary>
public sealed class BesidePicture : Component
{
    private Column? _column;
    private Rectangle _sheet = null!;

    protected override void OnCreated()
    {
        _column = Object.Get<Column>();
        _sheet = HouseParts.SheetOf(Object);
    }

    protected override void OnEnabled() => Follow();

    /// <summary>Updates the position in every frame, because the image may disappear while the dialog is open.</summary>
    protected override void OnUpdate() => Follow();

    private void Follow()
    {
        if (_column == null)
        {
            _sheet.AnchoredPosition = new Vector2(Halves.Aside, 0);
        }
        else
        {
            // The content of a column is centred between its paddings, so the padding must be twice the offset.
            _column.Padding = _column.Padding with { Left = 2 * Halves.Aside };
        }
    }
}
