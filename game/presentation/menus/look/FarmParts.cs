using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>The parts that many menus of the farm share, besides those of the house.</summary>
internal static class FarmParts
{
    /// <summary>The text of an amount of gold.</summary>
    public const string Gold = "<sprite name=\"coin\"> {0}";

    /// <summary>Room on each side of a long list, on the right for its mark.</summary>
    private const float Margin = 28;

    extension(Ui)
    {
        /// <summary>Something that is sold for real money, on a card below a sheet.</summary>
        public static UiBuilder Offer(params ReadOnlySpan<SceneObject?> parts) =>
            Ui.Box("offer", Styles.Offer).Row(gap: 26).With<PopIn>().Children(parts);

        /// <summary>Promises to shorten the waiting for a video; it is there while the value of a path says that it helps.</summary>
        public static UiBuilder FasterButton(string path, out Button button) =>
            Ui.Row().ShownIf(path).Children(
                Ui.IconTextButton("ui/video", "Speed up", Styles.Video).Hidden().StoreIn(out button));

        /// <summary>Sells for the price that stands under a path. It belongs below the sheet, away from what one does every day.</summary>
        public static UiBuilder SellButton(string path, out Button button) =>
            Ui.Box("sell", Styles.Wood).Row().With<Button>().StoreIn(out button).Children(
                Ui.Text("", Styles.Strong).With(new SaleBinding { path = path }).ShrinkToFit(500));

        /// <summary>A text of the game that takes no room while it is blank.</summary>
        public static UiBuilder Line(string path, TextStyle look) =>
            Ui.Text("", look).Wrap(700).With<LineBinding>(line => line.path = path);

        /// <summary>The name of a thing, which the game may know in small letters.</summary>
        public static UiBuilder Name(string path, TextStyle look) => Ui.Text("", look).With(new NameBinding { path = path });

        /// <summary>The room that a thing takes on the farm.</summary>
        /// <param name="field">The side of the square that stands for one field.</param>
        public static UiBuilder Fields(string path, float field) =>
            Ui.Box("fields").Size(field, field).With(new FieldsBinding { path = path, field = field });

        /// <summary>A small number on a picture: the level of a plant, or how many are wanted.</summary>
        public static UiBuilder NumberBadge(string path) => Ui.Box("number", Styles.GreenBadge).Row().Children(Ui.BoundText(path, Styles.Tag));

        /// <summary>What is left of a time.</summary>
        public static UiBuilder Clock(string path) =>
            Ui.Row(gap: 14).Children(
                Ui.Image("ui/clock").Size(60, 60),
                Ui.Text("00:00", Styles.Number).BindText(path));

        /// <summary>The level from which on something can be bought, while it is locked.</summary>
        /// <param name="right">How far the lock is from the right edge; by default it hangs on the corner.</param>
        /// <param name="isSlim">Whether the thing has so little room in a wide window that the text takes two lines there.</param>
        public static UiBuilder LockedUntil(string path, float right = 8, float top = 8, bool isSlim = false) =>
            Ui.Box("locked").Fill().ShownIn("state", "locked").Children(
                Ui.Image("ui/lock").Size(48, 48).TopRight(right, top),
                Ui.Text("", Styles.Small).BindText(path, "Level {0}").AdaptToWindow(level =>
                {
                    var hasTwoLines = isSlim && Layout.IsWide;
                    level.FillWidth(hasTwoLines ? 20 : Layout.IsWide ? 10 : 16).Height(hasTwoLines ? 72 : 42).Bottom(hasTwoLines ? 20 : 30)
                        .With<Label>(label => label.Wraps = label.HasEvenLines = hasTwoLines);
                }).ShrinkToFit());
    }

    extension(UiBuilder window)
    {
        /// <summary>Has a high sheet between customers and shelf, and not over the customers, where the window of the game is wide.</summary>
        public UiBuilder OverFields() => window.AdaptToWindow(static window =>
        {
            var (column, covered) = (window.Object.Get<Column>()!, WideDisplay.Covered);
            column.Padding = column.Padding with { Top = Layout.IsWide ? covered.Top - covered.Bottom : 0 };
        });

        /// <summary>Leaves in sight what the window speaks of, where the window of the game is wide.</summary>
        public UiBuilder Beside(StandsBeside place) => window.OverFields().With(place).AdaptToWindow(_ => place.Place());
    }

    extension(UiBuilder part)
    {
        /// <summary>Makes a list as wide as its window, with a mark in the margin that shows how far one has scrolled.</summary>
        public UiBuilder WideWithMark() => part.FillWidth(-Margin / 2).Padding(new Insets(Margin, 0)).With<ListEdgeFade>().With<ScrollIndicator>();

        /// <summary>Makes an item of a list that can be bought once its state is "unlocked".</summary>
        public UiBuilder LockedBy(string path) => part.With<Button>(button => button.DisabledTint = Styles.LockedTint).With(new ButtonStateBinding
        {
            path = path,
            buttonStates = [new State { stateId = "unlocked" }, new State { stateId = "locked", isInteractable = false }],
        });
    }
}
