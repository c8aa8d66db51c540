using System.Numerics;
using Nexo;

namespace Kit;

/// <content>Changes the layout of menus in wide windows. All other windows are unaffected.</content>
public static partial class HouseParts
{
    private const string SheetName = "sheet";

    /// <summary>The height of the ribbon above its sheet, including a small margin.</summary>
    private const float RibbonRoom = 76;

    extension(UiBuilder window)
    {
        /// <summary>
        /// Moves the sheet below the elements at the upper edge of a wide window. That part of the window is not darkened.
        /// </summary>
        /// <param name="above">The height of the elements at the upper edge.</param>
        public UiBuilder HangsBelow(float above)
        {
            SceneObject veil = Ui.Box("veil", Styles.Shade with { Spills = false }).Free().FillWindow(top: above).Out(out Image veilImage);
            veilImage.IsTouchable = false;
            veil.SetParent(window.Object);
            veil.MoveToFirst();
            window.With<Shade>(shade => shade.Part = veilImage);
            return window.ByWindow(_ => Hang(window.Object, Layout.IsWide ? above + RibbonRoom : 0));
        }
    }

    extension(UiBuilder part)
    {
        /// <summary>Shows all entries of a list in several columns if the window is wide.</summary>
        /// <inheritdoc cref="Spread"/>
        public UiBuilder Spreads(int rows, float wider = 0)
        {
            var spread = new Spread(rows, wider);
            return part.With(spread).ByWindow(_ => spread.Fit());
        }
    }

    /// <summary>Returns the sheet of a menu or dialog.</summary>
    public static Rectangle SheetOf(SceneObject window)
    {
        var sheet = window.Children.First(static child => child.Name == SheetName);
        return sheet.Get<Rectangle>()!;
    }

    /// <summary>Returns the sheet that contains an element.</summary>
    internal static Rectangle SheetAround(SceneObject element)
    {
        var current = element;
        while (current.Name != SheetName)
        {
            current = current.Parent ?? throw new InvalidOperationException($"'{element.Name}' is not on a sheet.");
        }

        return current.Get<Rectangle>()!;
    }

    /// <summary>Sets the vertical position of the sheet.</summary>
    /// <param name="above">The free height above the sheet, or 0 to centre the sheet.</param>
    private static void Hang(SceneObject window, float above)
    {
        var column = window.Get<Column>();
        if (column != null)
        {
            column.Padding = column.Padding with { Top = above };
            return;
        }

        var sheet = SheetOf(window);
        var anchor = above > 0 ? Anchor.Top : Anchor.Center;
        sheet.AnchorMin = anchor;
        sheet.AnchorMax = anchor;
        sheet.Pivot = anchor;
        sheet.AnchoredPosition = new Vector2(0, -above);
    }
}
