using Nexo;

namespace Kit;

/// <summary>Gives a list in a wide window so many columns that all of it is seen at once, and the sheet around it the width that they take.</summary>
/// <param name="rows">How many lines there is room for.</param>
/// <param name="wider">By how much a column is wider there, for letters that do not get as small.</param>
public sealed class Spread(int rows, float wider) : Component
{
    /// <summary>Between the sheet and the edge of the window, with room for the cross.</summary>
    private const float FromEdge = 60;
    private Grid _grid = null!;
    private Rectangle _sheet = null!;
    private int _columns;
    private float _column;
    private float _width;

    /// <summary>Columns and width for the window and the list as they are now.</summary>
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

        // What takes the place of the list on the same sheet needs no more than the usual width.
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
