using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>The parts that many menus share.</summary>
internal static class Kit
{
    /// <summary>The text of an amount of gold.</summary>
    public const string Gold = "<sprite name=\"coin\"> {0}";

    extension(Ui)
    {
        /// <summary>A framed sheet over the dimmed farm, with its name on a ribbon and a button that closes it; the rest stands in a column.</summary>
        public static UiPart Window(string title, float width, out Button close) => Ui.Window(Ui.Text(title, Looks.Title), width, out close);

        /// <inheritdoc cref="Window(string, float, out Button)"/>
        /// <param name="below">Stands below the sheet.</param>
        public static UiPart Window(UiPart title, float width, out Button close, UiPart? below = null)
        {
            var content = Ui.Column(gap: 30).Wide();
            return Ui.Box("window", Looks.Shade).Fill().With<FadeIn>().Column(gap: 24).Children(
                Sheet(title, width, content, out close),
                below)
                .Into(content);
        }

        /// <summary>A window whose sheet can be moved, with an offer that hangs below it.</summary>
        public static UiPart Window(string title, float width, out Button close, out SceneObject sheet, UiPart offer)
        {
            var content = Ui.Column(gap: 30).Wide();
            return Ui.Box("window", Looks.Shade).Fill().With<FadeIn>().Children(
                Sheet(Ui.Text(title, Looks.Title), width, content, out close).Out(out sheet).Children(offer.Free().Below(24)))
                .Into(content);
        }

        /// <summary>The button at the corner of a sheet.</summary>
        public static UiPart CloseButton(out Button close) =>
            Ui.IconButton("ui/close", Looks.Round).Size(116, 122).Free().TopRight(-26, -40).Out(out close);

        /// <summary>Something that is sold for real money, on a card below a sheet.</summary>
        public static UiPart Offer(params ReadOnlySpan<SceneObject?> parts) =>
            Ui.Box("offer", Looks.Offer).Row(gap: 26).With<PopIn>().Children(parts);

        /// <summary>A box with a sign before its text.</summary>
        public static UiPart SignBox(string sign, string text, BoxLook look) =>
            Ui.Box(text, look).Row(gap: 18).Children(
                Ui.Image(sign).Size(64, 64),
                Ui.Text(text, look.Text));

        public static UiPart SignButton(string sign, string text, BoxLook look) => Ui.SignBox(sign, text, look).With<Button>();

        /// <summary>Promises to shorten the waiting for a video; it is there while the value of a path says that it helps.</summary>
        public static UiPart FasterButton(string path, out Button button) =>
            Ui.Row().ShownIf(path).Children(
                Ui.SignButton("ui/video", "Speed up", Looks.Video).Hidden().Out(out button));

        /// <summary>Sells for the price that stands under a path.</summary>
        public static UiPart SellButton(string path, out Button button) =>
            Ui.Box("sell", Looks.Wood).Row().With<Button>().Out(out button).Children(
                Ui.Text("", Looks.Strong).BindText(path, $"Sell {Kit.Gold}"));

        /// <summary>A text of the game that takes no room while it is blank.</summary>
        public static UiPart Line(string path, TextLook look) =>
            Ui.Text("", look).Wrap(700).With<LineBinding>(line => line.path = path);

        /// <summary>The name of a thing, which the game may know in small letters.</summary>
        public static UiPart Name(string path, TextLook look) => Ui.Text("", look).With(new NameBinding { path = path });

        /// <summary>What is left of a time.</summary>
        public static UiPart Clock(string path) =>
            Ui.Row(gap: 14).Children(
                Ui.Image("ui/clock").Size(60, 60),
                Ui.Text("00:00", Looks.Number).BindText(path));

        /// <summary>The level from which on something can be bought, while it is locked.</summary>
        public static UiPart LockedUntil(string path) =>
            Ui.Box("locked").Fill().ShownIn("state", "locked").Children(
                Ui.Image("ui/lock").Size(60, 60).TopRight(-12, -14),
                Ui.Text("", Looks.Small).BindText(path, "Level {0}").Wide(16).Height(42).Bottom(30).Shrinks());

        /// <summary>Rays behind what is celebrated.</summary>
        public static UiPart Rays(float size) => Ui.Image("ui/rays").Size(size, size);
    }

    private static UiPart Sheet(UiPart title, float width, UiPart content, out Button close) =>
        Ui.Box("sheet", Looks.Window).Width(width).Column().With<PopIn>().Children(
            content,
            Ui.Image("ui/ribbon").Size(width - 150, 116).Free().Top(-52).Children(
                title.Fill(sides: 90, top: 12, bottom: 26).Shrinks()),
            Ui.CloseButton(out close));

    extension(UiPart part)
    {
        /// <summary>Hangs the part below the one around it.</summary>
        public UiPart Below(float gap)
        {
            part.Bottom(-gap).Rectangle.Pivot = Anchor.Top;
            return part;
        }

        /// <summary>Makes an item of a list that can be bought once its state is "unlocked".</summary>
        public UiPart LockedBy(string path) => part.With<Button>(button => button.DisabledTint = Looks.Locked).With(new ButtonStateBinding
        {
            path = path,
            buttonStates = [new State("unlocked"), new State("locked") { isInteractable = false }],
        });

        /// <summary>Makes a list as high as what is in it, up to a limit.</summary>
        public UiPart GrowTo(float highest) => part.Height(highest).With<GrowingList>(list => list.Highest = highest);

        /// <summary>Lets a text grow smaller until it fits its place.</summary>
        public UiPart Shrinks() => part.With<Label>(label => (label.BestFit, label.SmallestSize, label.LargestSize) = (true, 20, label.FontSize));
    }
}
