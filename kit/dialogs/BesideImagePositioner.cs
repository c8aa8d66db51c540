using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Moves a dialog to the right half of a wide window while a <see cref="LeftSideImage"/> occupies the left half.</summary>
public sealed class BesideImagePositioner : Component
{
    private Column? _column;
    private UiTransform _sheet = null!;

    protected override void OnCreated()
    {
        _column = Object.Get<Column>();
        _sheet = UiExtensions.GetSheet(Object);
    }

    protected override void OnEnabled() => UpdatePosition();

    /// <summary>
    /// Updates the position of the dialog in every frame, because the image beside it may disappear while the dialog is open.
    /// </summary>
    protected override void OnUpdate() => UpdatePosition();

    private void UpdatePosition()
    {
        if (_column == null)
        {
            _sheet.AnchoredPosition = new Vector2(LeftSideImage.DialogOffset, 0);
        }
        else
        {
            // The content of a column is centred between its paddings, so the padding must be twice the offset.
            _column.Padding = _column.Padding with { Left = 2 * LeftSideImage.DialogOffset };
        }
    }
}
