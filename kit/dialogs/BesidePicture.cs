using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Keeps the sheet of a window out of the half that a picture has; see <see cref="Halves"/>.</summary>
public sealed class BesidePicture : Component
{
    private Column? _column;
    private Rectangle _sheet = null!;

    protected override void OnCreated() => (_column, _sheet) = (Object.Get<Column>(), HouseParts.SheetOf(Object));

    protected override void OnEnabled() => Follow();

    /// <summary>The picture may go while the window is open, as when the farm is ready.</summary>
    protected override void OnUpdate() => Follow();

    private void Follow()
    {
        if (_column == null)
        {
            _sheet.AnchoredPosition = new Vector2(Halves.Aside, 0);
        }
        else
        {
            // A column has its parts about the middle between its paddings.
            _column.Padding = _column.Padding with { Left = 2 * Halves.Aside };
        }
    }
}
