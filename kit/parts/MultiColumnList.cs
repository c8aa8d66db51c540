using Nexo;

namespace Kit;

/// <summary>
/// Shows a list in several columns if the window is wide, so that the player does not have to scroll. Also widens the menu that contains
/// the list.
/// </summary>
/// <param name="maxRows">The number of rows that fit into the window.</param>
/// <param name="additionalColumnWidth">
/// How much wider each column is than in other windows, in canvas units. Text may need this because it cannot shrink as much in a wide
/// window.
/// </param>
public sealed class MultiColumnList(int maxRows, float additionalColumnWidth) : Component
{
    /// <summary>
    /// The minimum distance between the widened menu and the edge of the window, in canvas units. Leaves space for the close button.
    /// </summary>
    private const float WindowMargin = 60;
    private Grid _grid = null!;
    private UiTransform _sheet = null!;
    private int _normalColumnCount;
    private float _columnWidth;
    private float _normalWidth;

    /// <summary>Updates the number of columns and the width for the current window and list.</summary>
    public void UpdateColumns()
    {
        if (_grid == null)
        {
            // The list has not been created yet.
            return;
        }

        // While the list is hidden, the elements that replace it on the same sheet only need the normal width.
        var canUseMoreColumns = Layout.IsWide && IsActive;
        if (!canUseMoreColumns)
        {
            _grid.Columns = _normalColumnCount;
            _sheet.SizeDelta = _sheet.SizeDelta with { X = _normalWidth };
            return;
        }

        // The division rounds up, so that the last column can be shorter.
        var requiredColumnCount = (CountVisibleEntries() + maxRows - 1) / maxRows;
        var columnCount = Math.Max(_normalColumnCount, requiredColumnCount);
        _grid.Columns = columnCount;
        var width = _normalWidth + ((columnCount - _normalColumnCount) * _columnWidth) + (columnCount * additionalColumnWidth);
        var maxWidth = MathF.Max(_normalWidth, Rendering.Window.Width - (2 * WindowMargin));
        _sheet.SizeDelta = _sheet.SizeDelta with { X = MathF.Min(width, maxWidth) };
    }

    protected override void OnCreated()
    {
        _sheet = UiExtensions.FindSheet(Object);
        _grid = Object.Get<ScrollView>()!.Content!.Object.Get<Grid>()!;
        _normalColumnCount = _grid.Columns;
        _normalWidth = _sheet.SizeDelta.X;
        var contentWidth = _grid.Object.Get<UiTransform>()!.Size.X - _grid.Padding.Left - _grid.Padding.Right;
        _columnWidth = (contentWidth + _grid.Gap.X) / _normalColumnCount;
    }

    protected override void OnEnabled() => UpdateColumns();

    protected override void OnDisabled() => UpdateColumns();

    protected override void OnLateUpdate() => UpdateColumns();

    private int CountVisibleEntries()
    {
        var count = 0;
        for (var i = 0; i < _grid.Object.ChildCount; i++)
        {
            if (_grid.Object.GetChild(i).ActiveSelf)
            {
                count++;
            }
        }

        return count;
    }
}
