using Nexo;

namespace Kit;

/// <summary>Shows the footer of a menu below the menu or, in wide windows, inside its lower part.</summary>
/// <remarks>
/// The footer always follows the menu's sheet (the panel with the content) in a column. In wide windows, the sheet grows by the height of
/// the footer, and a negative gap moves the footer into the additional space.
/// </remarks>
/// <param name="footer">The element that follows the sheet. Its height is 0 while it is empty.</param>
internal sealed class SheetFooter(Column column, LayoutGroup sheet, UiTransform footer) : Component
{
    private const float Gap = 24;
    private const float BottomMargin = 72;
    private readonly Insets _padding = sheet.Padding;

    public void UpdateLayout()
    {
        var footerHeight = Layout.IsWide ? footer.Size.Y : 0;
        if (footerHeight > 0)
        {
            // The sheet grows at the bottom, and the negative gap moves the footer up into the additional space.
            column.Gap = -footerHeight - BottomMargin;
            column.Padding = column.Padding with { Bottom = BottomMargin };
            sheet.Padding = _padding with { Bottom = _padding.Bottom + (footerHeight + Gap) };
        }
        else
        {
            column.Gap = Gap;
            column.Padding = column.Padding with { Bottom = 0 };
            sheet.Padding = _padding;
        }
    }

    protected override void OnEnabled() => UpdateLayout();

    protected override void OnLateUpdate() => UpdateLayout();
}
