using Nexo;

namespace Kit;

/// <summary>
/// In a wide window, moves what stands below a sheet up onto the sheet. Both stay neighbours in the column: the sheet grows by the height of the
/// other, and a gap below zero brings that into the new room.
/// </summary>
/// <param name="below">What stands below the sheet. It has no height while it shows nothing.</param>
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
