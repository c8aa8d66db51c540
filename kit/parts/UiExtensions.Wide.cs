using System.Numerics;
using Nexo;

namespace Kit;

/// <content>Changes the layout of menus in wide windows. All other windows are unaffected.</content>
public static partial class UiExtensions
{
    private const string SheetName = "sheet";

    /// <summary>How far the ribbon with the title extends above a menu, including a small margin.</summary>
    private const float RibbonHeight = 76;

    extension(UiBuilder window)
    {
        /// <summary>
        /// If the window is wide, moves the menu down to leave space for the elements at the top of the window, and does not darken these
        /// elements.
        /// </summary>
        /// <param name="height">The height of the elements at the upper edge.</param>
        public UiBuilder PlaceSheetBelow(float height)
        {
            SceneObject partialBackdrop = Ui.Box("veil", Styles.Backdrop with { CoversWindow = false })
                .IgnoreLayout()
                .FillWindow(top: height)
                .StoreIn(out Image partialBackdropImage);
            partialBackdropImage.IsTouchable = false;
            partialBackdrop.SetParent(window.Object);
            partialBackdrop.MakeFirstSibling();
            window.With<Backdrop>(backdrop => backdrop.PartialBackdrop = partialBackdropImage);
            return window.AdaptToWindow(_ => PositionSheet(window.Object, Layout.IsWide ? height + RibbonHeight : 0));
        }
    }

    extension(UiBuilder element)
    {
        /// <summary>Shows all entries of a list in several columns if the window is wide.</summary>
        /// <inheritdoc cref="MultiColumnList"/>
        public UiBuilder ShowInColumns(int maxRows, float additionalColumnWidth = 0)
        {
            var columnList = new MultiColumnList(maxRows, additionalColumnWidth);
            return element.With(columnList).AdaptToWindow(_ => columnList.UpdateColumns());
        }
    }

    /// <summary>Returns the sheet of a menu or dialog: the panel that contains its title and content.</summary>
    public static UiTransform GetSheet(SceneObject window)
    {
        var sheet = window.Children.First(static child => child.Name == SheetName);
        return sheet.Get<UiTransform>()!;
    }

    /// <summary>
    /// Returns the sheet that contains an element. The sheet is the panel with the title and content of a menu or dialog.
    /// </summary>
    internal static UiTransform FindSheet(SceneObject element)
    {
        var current = element;
        while (current.Name != SheetName)
        {
            current = current.Parent ?? throw new InvalidOperationException($"'{element.Name}' is not inside a sheet.");
        }

        return current.Get<UiTransform>()!;
    }

    /// <summary>Sets the vertical position of a menu's sheet.</summary>
    /// <param name="freeHeight">The height to keep free above the sheet, in canvas units, or 0 to centre the sheet.</param>
    private static void PositionSheet(SceneObject window, float freeHeight)
    {
        var column = window.Get<Column>();
        if (column != null)
        {
            column.Padding = column.Padding with { Top = freeHeight };
            return;
        }

        var sheet = GetSheet(window);
        var anchor = freeHeight > 0 ? Anchor.Top : Anchor.Center;
        sheet.AnchorMin = anchor;
        sheet.AnchorMax = anchor;
        sheet.Pivot = anchor;
        sheet.AnchoredPosition = new Vector2(0, -freeHeight);
    }
}
