using Nexo;

namespace Kit;

/// <summary>Moves the element below a sheet onto the sheet if the window is wide.</summary>
/// <remarks>
/// Both remain neighbours in the column. The sheet grows by the height of the element, and a negative gap moves the element into the additional space.
/// </remarks>
/// <param name="below">The element below the sheet. Its height is 0 while it is empty.</param>
internal sealed class Foot(Column column, LayoutGroup sheet, Rectangle below) : Component
{
    private const float Gap = 24;
    private const float AboveEdge = 72;
    private readonly Insets _padding = sheet.Padding;

    public void Fit()
    {
        var height = Layout.IsWide ? below.Size.Y : 0;
        column.Gap = height > 0 ? -height - AboveEdge : Gap;
        column.Padding = column.Padding with { Bottom = height > 0 ? AboveEdge : 0 };
        sheet.Padding = _padding with { Bottom = _padding.Bottom + (height > 0 ? height + Gap : 0) };
    }

    protected override void OnEnabled() => Fit();

    protected override void OnLateUpdate() => Fit();
}
