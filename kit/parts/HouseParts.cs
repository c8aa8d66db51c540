using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>The parts of the house style, beside the plain ones of the engine.</summary>
public static partial class HouseParts
{
    extension(Ui)
    {
        /// <summary>Dims the farm behind a window, and has the window seen only while no other one lies over it.</summary>
        public static UiBuilder Shade(string name) => Ui.Box(name, Styles.Shade).Fill().With<Shade>();

        /// <summary>A framed sheet over the dimmed farm, with its name, if it has one, on a ribbon; the rest stands in a column.</summary>
        public static UiBuilder Window(string title, float width)
        {
            var content = Ui.Column(gap: 30).Wide();
            return Ui.Shade("window").Children(Sheet(TitleText(title), width, content)).Into(content);
        }

        /// <summary>A framed sheet over the dimmed farm, with its name on a ribbon and a button that closes it; the rest stands in a column.</summary>
        public static UiBuilder Window(string title, float width, out Button close) => Ui.Window(TitleText(title), width, out close);

        /// <inheritdoc cref="Window(string, float, out Button)"/>
        /// <param name="below">Stands below the sheet, and in a wide window at its foot.</param>
        public static UiBuilder Window(UiBuilder? title, float width, out Button close, UiBuilder? below = null)
        {
            var content = Ui.Column(gap: 30).Wide();
            var sheet = Sheet(title, width, content, out close);
            var window = Ui.Shade("window").Column(gap: 24).With<SteadyTop>().Children(sheet);
            if (below != null)
            {
                var foot = Ui.Row().With<PopIn>().Children(below);
                var stand = new Foot(window.Object.Get<Column>()!, sheet.Object.Get<LayoutGroup>()!, foot.Rectangle);
                window.Children(foot).With(stand).ByWindow(_ => stand.Fit());
            }

            return window.Into(content);
        }

        /// <summary>A window whose sheet can be moved, with an offer that has its own place on it or below it.</summary>
        public static UiBuilder Window(string title, float width, out Button close, out SceneObject sheet, UiBuilder offer)
        {
            var content = Ui.Column(gap: 30).Wide();
            return Ui.Shade("window").Children(
                Sheet(Ui.Text(title, Styles.Title), width, content, out close).Out(out sheet).Children(offer.Free()))
                .Into(content);
        }

        /// <summary>The ribbon at the head of a sheet, with a name on it.</summary>
        public static UiBuilder Ribbon(UiBuilder name, float width) =>
            Ui.Image("ui/ribbon").Size(width, 116).Free().Top(-52).Children(name.Fill(sides: 90, top: 12, bottom: 26).Shrinks());

        /// <summary>The button at the corner of a sheet.</summary>
        public static UiBuilder CloseButton(out Button close) =>
            Ui.IconButton("ui/close", Styles.Round).Size(116, 122).Free().TopRight(-26, -40).Out(out close);

        /// <summary>A box with a sign before its text.</summary>
        public static UiBuilder SignBox(string sign, string text, BoxStyle look) =>
            Ui.Box(text, look).Row(gap: 18).Children(
                Ui.Image(sign).Size(64, 64),
                Ui.Text(text, look.Text));

        public static UiBuilder SignButton(string sign, string text, BoxStyle look) => Ui.SignBox(sign, text, look).With<Button>();

        /// <summary>Rays behind what is celebrated.</summary>
        public static UiBuilder Rays(float size) => Ui.Image("ui/rays").Size(size, size);
    }

    extension(UiBuilder part)
    {
        /// <summary>Hangs the part below the middle of the one around it.</summary>
        public UiBuilder Below(float gap)
        {
            var place = part.Rectangle;
            (place.AnchorMin, place.AnchorMax, place.Pivot) = (Anchor.Bottom, Anchor.Bottom, Anchor.Top);
            place.AnchoredPosition = new Vector2(0, -gap);
            return part;
        }

        /// <summary>Makes a list as high as what is in it, up to a limit.</summary>
        public UiBuilder GrowTo(float highest) => part.Height(highest).With<GrowingList>(list => list.Highest = highest);

        /// <summary>Lets a text grow smaller until it fits its place, as long as it can be read.</summary>
        public UiBuilder Shrinks()
        {
            part.Out(out Label label);
            (label.BestFit, label.LargestSize) = (true, label.FontSize);
            return part.ByWindow(_ => label.SmallestSize = MathF.Min(label.LargestSize, Layout.IsWide ? Styles.SmallestInWide : 20));
        }

        /// <summary>Writes a text in letters of another size where the window is wide.</summary>
        public UiBuilder InWide(float size)
        {
            part.Out(out Label label);
            var other = label.FontSize;
            return part.ByWindow(_ => label.FontSize = Layout.IsWide ? size : other);
        }

        /// <summary>Gives the sheet of a window another width where that is wide.</summary>
        public UiBuilder SheetInWide(float width)
        {
            var sheet = SheetOf(part.Object);
            var other = sheet.SizeDelta.X;
            return part.ByWindow(_ => sheet.SizeDelta = sheet.SizeDelta with { X = Layout.IsWide ? width : other });
        }

        /// <summary>Places what is inside in one way where the window is wide, and in another one where it is not.</summary>
        public UiBuilder Arranged(LayoutGroup inWide, LayoutGroup inOthers) => part.With(inWide).With(inOthers).ByWindow(_ =>
        {
            (inWide.Enabled, inOthers.Enabled) = (false, false);
            (Layout.IsWide ? inWide : inOthers).Enabled = true;
        });

        /// <summary>Lets a text be as wide as it is up to a limit, and grow smaller beyond it. For amounts, which know no end.</summary>
        public UiBuilder Shrinks(float widest) => part.AtMost(widest).Shrinks();
    }

    extension(SceneObject place)
    {
        /// <summary>Puts other parts in the place of those that are there.</summary>
        public void Refill(params ReadOnlySpan<SceneObject?> parts)
        {
            foreach (var old in place.Children.ToArray())
            {
                old.Destroy();
            }

            foreach (var part in parts)
            {
                part?.SetParent(place);
                part?.Wake();
            }
        }
    }

    private static UiBuilder? TitleText(string title) => title.Length > 0 ? Ui.Text(title, Styles.Title) : null;

    private static UiBuilder Sheet(UiBuilder? title, float width, UiBuilder content, out Button close) =>
        Sheet(title, width, content).Children(Ui.CloseButton(out close));

    private static UiBuilder Sheet(UiBuilder? title, float width, UiBuilder content) =>
        Ui.Box(SheetName, title == null ? Styles.Sheet : Styles.Window).Width(width).Column().With<PopIn>().Children(
            content,
            title == null ? null : Ui.Ribbon(title, width - 150));
}
