using Nexo;

namespace Kit;

/// <summary>
/// Has what stands below a sheet stand on its foot instead in a wide window, which has the height for it. It stays the sheet's neighbour in the
/// column, and only moves up into room that the sheet keeps free.
/// </summary>
/// <param name="below">What there is, or nothing at times.</param>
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
