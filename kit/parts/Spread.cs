using Nexo;

namespace Kit;

/// <summary>
/// Shows a list in several columns if the window is wide, so that the player does not have to scroll, and adapts the width of its sheet.
/// </summary>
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

        // While the list is hidden, the elements that replace it on the same sheet only need the normal width.
        var isSpread = Layout.IsWide && IsActive;
        if (!isSpread)
        {
            _grid.Columns = _columns;
            _sheet.SizeDelta = _sheet.SizeDelta with { X = _width };
            return;
        }

        var columns = Math.Max(_columns, (CountEntries() + rows - 1) / rows);
        _grid.Columns = columns;
        var width = _width + ((columns - _columns) * _column) + (columns * wider);
        var maxWidth = MathF.Max(_width, Drawing.Window.Width - (2 * FromEdge));
        _sheet.SizeDelta = _sheet.SizeDelta with { X = MathF.Min(width, maxWidth) };
    }

    protected override void OnCreated()
    {
        _sheet = HouseParts.SheetAround(Object);
        _grid = Object.Get<ScrollView>()!.Content!.Object.Get<Grid>()!;
        _columns = _grid.Columns;
        _width = _sheet.SizeDelta.X;
        var contentWidth = _grid.Object.Get<Rectangle>()!.Size.X - _grid.Padding.Left - _grid.Padding.Right;
        _column = (contentWidth + _grid.Gap.X) / _columns;
    }

    protected override void OnEnabled() => Fit();

    protected override void OnDisabled() => Fit();

    protected override void OnLateUpdate() => Fit();

    private int CountEntries()
    {
        var count = 0;
        for (var i = 0; i < _grid.Object.ChildCount; i++)
        {
            if (_grid.Object.Child(i).ActiveSelf)
            {
                count++;
            }
        }

        return count;
    }
}
