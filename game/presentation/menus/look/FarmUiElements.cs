using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>UI elements that are shared by the farm's menus. Elements for all screens are in the UI toolkit.</summary>
internal static class FarmUiElements
{
    /// <summary>The format string for an amount of gold, which is preceded by a coin.</summary>
    public const string GoldFormat = "<sprite name=\"coin\"> {0}";

    /// <summary>The space to the left and to the right of a long list. The scroll indicator is in the space on the right.</summary>
    private const float ListMargin = 28;

    extension(Ui)
    {
        /// <summary>
        /// Builds the card of a product that is sold for real money. It belongs below the menu's main panel, or on it in a wide window.
        /// </summary>
        public static UiBuilder OfferCard(params ReadOnlySpan<SceneObject?> elements) =>
            Ui.Box("offer", Styles.Offer).Row(gap: 26).With<PopIn>().Children(elements);

        /// <summary>Builds a button that plays a video to shorten a waiting time.</summary>
        /// <param name="path">The path of the value that says whether the button is visible.</param>
        public static UiBuilder SpeedUpButton(string path, out Button button) =>
            Ui.Row().ShownIf(path).Children(
                Ui.IconTextButton("ui/video", "Speed up", Styles.Video).Hidden().StoreIn(out button));

        /// <summary>Builds a button that sells an item. It belongs below the main panel, away from frequently used buttons.</summary>
        /// <param name="path">The path of the sale price.</param>
        public static UiBuilder SellButton(string path, out Button button) =>
            Ui.Box("sell", Styles.Wood).Row().With<Button>().StoreIn(out button).Children(
                Ui.Text("", Styles.Strong).With(new SalePriceBinding { path = path }).ShrinkToFit(500));

        /// <summary>Builds a label that takes up no space while its text is blank.</summary>
        public static UiBuilder BoundOptionalText(string path, TextStyle style) =>
            Ui.Text("", style).Wrap(700).With<OptionalTextBinding>(binding => binding.path = path);

        /// <summary>Builds a label that shows a name with a capital first letter.</summary>
        public static UiBuilder BoundCapitalizedText(string path, TextStyle style) =>
            Ui.Text("", style).With(new CapitalizedTextBinding { path = path });

        /// <summary>Builds a grid that shows how many tiles an item occupies on the farm.</summary>
        /// <param name="tileSize">The side length of a square in the grid, in canvas units.</param>
        public static UiBuilder TileGrid(string path, float tileSize) =>
            Ui.Box("fields").Size(tileSize, tileSize).With(new TileGridBinding { path = path, tileSize = tileSize });

        /// <summary>Builds a small badge with a number, such as the level of a plant or a requested amount.</summary>
        public static UiBuilder NumberBadge(string path) =>
            Ui.Box("number", Styles.GreenBadge).Row().Children(Ui.BoundText(path, Styles.Tag));

        /// <summary>Builds a clock image with the remaining time.</summary>
        public static UiBuilder RemainingTime(string path) =>
            Ui.Row(gap: 14).Children(
                Ui.Image("ui/clock").Size(60, 60),
                Ui.Text("00:00", Styles.Number).BindText(path));

        /// <summary>Builds a lock with the level that unlocks the item. Visible only while the item is locked.</summary>
        /// <param name="right">The distance of the lock from the right edge. By default, the lock is at the corner.</param>
        /// <param name="isSlim">Whether the item is too narrow to show the text on one line in a wide window.</param>
        public static UiBuilder LockedOverlay(string path, float right = 8, float top = 8, bool isSlim = false) =>
            Ui.Box("locked").Fill().ShownForValues("state", "locked").Children(
                Ui.Image("ui/lock").Size(48, 48).TopRight(right, top),
                Ui.Text("", Styles.Small).BindText(path, "Level {0}").AdaptToWindow(level =>
                {
                    var hasTwoLines = isSlim && Layout.IsWide;
                    if (hasTwoLines)
                    {
                        level.FillWidth(20).Height(72).Bottom(20);
                    }
                    else
                    {
                        level.FillWidth(Layout.IsWide ? 10 : 16).Height(42).Bottom(30);
                    }

                    level.With<Label>(label =>
                    {
                        label.Wraps = hasTwoLines;
                        label.BalancesLines = hasTwoLines;
                    });
                }).ShrinkToFit());
    }

    extension(UiBuilder window)
    {
        /// <summary>
        /// In a wide game window, centres a tall menu panel between the orders and the shelf, so that it does not cover the orders.
        /// </summary>
        public UiBuilder BetweenOrdersAndShelf() => window.AdaptToWindow(static window =>
        {
            var column = window.Object.Get<Column>()!;
            var covered = InGameLayout.CoveredInsets;
            column.Padding = column.Padding with { Top = Layout.IsWide ? covered.Top - covered.Bottom : 0 };
        });

        /// <summary>
        /// In a wide game window, places the menu's panel beside the farm object that the menu describes, so that both are visible.
        /// </summary>
        public UiBuilder PositionedBy(SheetPositioner positioner) =>
            window.BetweenOrdersAndShelf().With(positioner).AdaptToWindow(_ => positioner.UpdatePosition());
    }

    extension(UiBuilder element)
    {
        /// <summary>Makes a list slightly wider than the other content of its menu, with a scroll indicator in the right margin.</summary>
        public UiBuilder WideWithScrollIndicator() =>
            element.FillWidth(-ListMargin / 2).Padding(new Insets(ListMargin, 0)).With<ListEdgeFade>().With<ScrollIndicator>();

        /// <summary>Makes a list item clickable only while its state is "unlocked".</summary>
        public UiBuilder EnabledIfUnlocked(string path)
        {
            var binding = new ButtonStateBinding
            {
                path = path,
                buttonStates = [new State { stateId = "unlocked" }, new State { stateId = "locked", isInteractable = false }],
            };
            return element.With<Button>(static button => button.DisabledTint = Styles.LockedTint).With(binding);
        }
    }
}
