using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>How windows use the room of a wide window. In others they are as without all this.</summary>
public static partial class HouseParts
{
    private const string SheetName = "sheet";

    /// <summary>What a ribbon sticks out of its sheet, and some air.</summary>
    private const float RibbonRoom = 76;

    extension(UiBuilder window)
    {
        /// <summary>Hangs the sheet of a wide window below what stands along its upper edge, which stays bright.</summary>
        /// <param name="above">The height of that.</param>
        public UiBuilder HangsBelow(float above)
        {
            SceneObject veil = Ui.Box("veil", Styles.Shade with { Spills = false }).Free().FillWindow(top: above).Out(out Image shade);
            shade.IsTouchable = false;
            veil.SetParent(window.Object);
            veil.MoveToFirst();
            window.With<Shade>(all => all.Part = shade);
            return window.ByWindow(_ => Hang(window.Object, Layout.IsWide ? above + RibbonRoom : 0));
        }
    }

    extension(UiBuilder part)
    {
        /// <summary>Shows all of a list at once, in as many columns as that takes.</summary>
        /// <inheritdoc cref="Spread"/>
        public UiBuilder Spreads(int rows, float wider = 0)
        {
            var spread = new Spread(rows, wider);
            return part.With(spread).ByWindow(_ => spread.Fit());
        }
    }

    /// <summary>The sheet that lies right on a window.</summary>
    public static Rectangle SheetOf(SceneObject window) => window.Children.First(static part => part.Name == SheetName).Get<Rectangle>()!;

    /// <summary>The sheet on which something is written.</summary>
    internal static Rectangle SheetAround(SceneObject part)
    {
        while (part.Name != SheetName)
        {
            part = part.Parent ?? throw new InvalidOperationException($"'{part.Name}' lies on no sheet.");
        }

        return part.Get<Rectangle>()!;
    }

    /// <param name="above">What stays free above the sheet; 0 for a sheet in the middle.</param>
    private static void Hang(SceneObject window, float above)
    {
        if (window.Get<Column>() is { } column)
        {
            column.Padding = column.Padding with { Top = above };
            return;
        }

        var sheet = SheetOf(window);
        sheet.AnchorMin = sheet.AnchorMax = sheet.Pivot = above > 0 ? Anchor.Top : Anchor.Center;
        sheet.AnchoredPosition = new Vector2(0, -above);
    }
}
