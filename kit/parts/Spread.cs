using Nexo;

namespace Kit;

/// <summary>Shows a list in several columns if the window is wide, so that the player does not have to scroll, and adapts the width of its sheet.</summary>
/// <param name="rows">The number of rows that fit into the window.</param>
/// <param name="wider">The additional width of each column, because text cannot shrink as much in a wide window.</param>
public sealed class Spread(int rows, float wider) : Component
{
    /// <summary>The distance between the sheet and the edge of the window, with space for the close button.</summary>
    private const float FromEdge = 60;
    private Grid _grid = null!;
    private Rectangle _sheet = null!;
    private int _columns;
    private float _column;
    private float _width;

    /// <summary>Updates the number of columns and the width for the current window and list.</summary>
    public void Fit()
    {
        if (_grid == null)
        {
            return;
        }

        var count = 0;
        for (var i = 0; i < _grid.Object.ChildCount; i++)
        {
            count += _grid.Object.Child(i).ActiveSelf ? 1 : 0;
        }

        // While the list is hidden, the elements that replace it on the same sheet only need the normal width.
        var isSpread = Layout.IsWide && IsActive;
        var columns = isSpread ? Math.Max(_columns, (count + rows - 1) / rows) : _columns;
        _grid.Columns = columns;
        var width = _width + ((columns - _columns) * _column) + (isSpread ? columns * wider : 0);
        _sheet.SizeDelta = _sheet.SizeDelta with { X = MathF.Min(width, MathF.Max(_width, Drawing.Window.Width - (2 * FromEdge))) };
    }

    protected override void OnCreated()
    {
        _sheet = HouseParts.SheetAround(Object);
        _grid = Object.Get<ScrollView>()!.Content!.Object.Get<Grid>()!;
        (_columns, _width) = (_grid.Columns, _sheet.SizeDelta.X);
        _column = (_grid.Object.Get<Rectangle>()!.Size.X - _grid.Padding.Left - _grid.Padding.Right + _grid.Gap.X) / _columns;
    }

    protected override void OnEnabled() => Fit();

    protected override void OnDisabled() => Fit();

    protected override void OnLateUpdate() => Fit();
}
