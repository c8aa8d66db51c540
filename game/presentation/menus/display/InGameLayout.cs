using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Lays out orders, seeds and boost buttons for the current window size. In a wide window, they also use the space on both sides of the
/// game area, and the boost buttons move from the edge of the shelf to its end.
/// </summary>
public sealed class InGameLayout(
    UiTransform orders, UiTransform counter, UiTransform shelf, UiTransform shelfBoard, UiTransform seeds, UiTransform boosts) : Component
{
    private const float BoostMargin = 24;

    /// <summary>
    /// The vertical position of the boost buttons when they are beside the seed shelf, in front of the water. In canvas units.
    /// </summary>
    private const float BoostYOnWater = 20;

    /// <summary>
    /// The vertical position of the boost buttons in a wide window, where they stand on an extension of the seed shelf. In canvas units.
    /// </summary>
    private const float BoostYOnBoard = 44;

    /// <summary>
    /// The width of the space for two boost buttons, in canvas units. This space is reserved even without buttons, so that seeds do not
    /// move when a button appears.
    /// </summary>
    private const float ReservedBoostWidth = 360;

    /// <summary>
    /// The scale of the boost buttons on the edge of the shelf. They are smaller there, to keep the plants behind them visible.
    /// </summary>
    private const float BoostScaleOnShelf = 0.72f;

    /// <summary>
    /// The minimum scale of the boost buttons beside the shelf. If they need to be smaller to fit, they are placed on the shelf.
    /// </summary>
    private const float MinBoostScale = 0.6f;

    /// <summary>The width of a full row of orders in canvas units, without the other cards to the left of the orders.</summary>
    private const float FullOrderRowWidth = 2204;
    private const int CardCountBeforeOrders = 2;
    private const float CardGap = 12;

    /// <summary>
    /// The maximum distance that the gold counter, tools and orders move outwards in a wide window, in canvas units. If they were further
    /// apart, they would not look related.
    /// </summary>
    private const float MaxOverhang = 740;

    /// <summary>How far the seed shelf moves to the left in a wide window that has enough space, in canvas units.</summary>
    private const float ShelfOffset = 276;

    /// <summary>The space before the first seed on the shelf of a wide window, in canvas units.</summary>
    private const float SpaceBeforeSeeds = 34;

    /// <summary>
    /// The space after the last seed on the shelf of a wide window, in canvas units. Contains the harvester and the storage button.
    /// </summary>
    private const float SpaceAfterSeeds = 396;

    /// <summary>How fast elements approach a new position, per second. In 0.01 seconds, they cover 18% of the remaining distance.</summary>
    private const float MoveSpeed = 18;

    /// <summary>The horizontal pivot of a left-aligned row.</summary>
    private const float LeftPivot = 0;

    /// <summary>The horizontal pivot of a right-aligned row.</summary>
    private const float RightPivot = 1;
    private readonly float _initialShelfWidth = shelf.SizeDelta.X;
    private readonly Vector2 _initialBoostPosition = boosts.AnchoredPosition;
    private float _sideSpace;
    private bool _isLaidOut;

    /// <summary>
    /// The heights of the areas above and below the farm that the HUD covers in a wide window, in canvas units. An ad banner does not
    /// change them.
    /// </summary>
    public static Insets CoveredInsets => new(0, 270, 0, 350);

    /// <summary>
    /// How far the ad banner moves the HUD down, in canvas units. The value is 0 in a wide window, where the banner fits between the gold
    /// counter and the tools.
    /// </summary>
    public static float BannerHeight => Layout.IsWide ? 0 : GameServices.GetAdManager().ReservedBannerHeight;

    /// <summary>How far the upper part of the HUD extends beyond the game area on each side, in canvas units.</summary>
    public static float Overhang => MathF.Min(Layout.SideMargin, MaxOverhang);

    /// <summary>
    /// The width of the space on each side of the game area, in canvas units. Orders, seeds and boost buttons may use this space.
    /// </summary>
    public static float SideSpace => -Rendering.Window.X;

    /// <summary>The left and right edges of the area in which orders and their tooltips can appear, in world coordinates.</summary>
    public static (float Left, float Right) HorizontalLimits =>
        (Camera.Main.ScreenToWorld(new Vector2(-SideSpace, 0)).X, Camera.Main.ScreenToWorld(new Vector2(Screen.Width + SideSpace, 0)).X);

    protected override void OnEnabled() => _isLaidOut = false;

    protected override void OnLateUpdate() => UpdateLayout();

    /// <summary>
    /// Moves the orders, the shelf and the boost buttons towards their target positions, or directly to them if the HUD has just appeared
    /// or the window was resized.
    /// </summary>
    public void UpdateLayout()
    {
        if (_sideSpace != SideSpace)
        {
            _sideSpace = SideSpace;
            _isLaidOut = false;
        }

        UpdateOrders();
        UpdateShelf();
        if (!_isLaidOut)
        {
            seeds.Object.Get<ScrollView>()!.MoveInsideView();
        }

        var shelfGrowthOnRight = shelf.AnchoredPosition.X + ((shelf.SizeDelta.X - _initialShelfWidth) / 2);
        UpdateBoosts(shelfGrowthOnRight);
        _isLaidOut = true;
    }

    /// <summary>
    /// Sets the size and position of the seed list on the shelf: between the storage and the harvester, or to the left of both in a wide
    /// window.
    /// </summary>
    public static void FitSeedList(UiBuilder seeds)
    {
        if (Layout.IsWide)
        {
            seeds.FillWidth((SpaceBeforeSeeds + SpaceAfterSeeds) / 2).Offset((SpaceBeforeSeeds - SpaceAfterSeeds) / 2);
        }
        else
        {
            seeds.FillWidth(215);
        }
    }

    /// <summary>
    /// Resizes the shelf to fit its seeds. In a wide window, also moves the shelf to the left, to bring the harvester closer to the fields.
    /// </summary>
    private void UpdateShelf()
    {
        // The width that is missing to show all seeds, plus what the shelf has already grown.
        var neededGrowth = GetContentWidth(seeds) - seeds.Size.X + shelf.SizeDelta.X - _initialShelfWidth;
        if (Layout.IsWide)
        {
            // The shelf can move to the left, so each side provides half of the space for the boost buttons.
            GrowTowards(shelf, _initialShelfWidth, neededGrowth, maxGrowthPerSide: _sideSpace - (ReservedBoostWidth / 2));
            var freeSpace = _sideSpace - ((shelf.SizeDelta.X - _initialShelfWidth) / 2);
            shelf.AnchoredPosition = shelf.AnchoredPosition with { X = -MathF.Min(ShelfOffset, freeSpace) };
        }
        else
        {
            // The shelf stays centred, so the space for the boost buttons on the right is also left free on the left.
            var hasSpaceForBoosts = _sideSpace > 2 * ReservedBoostWidth;
            var maxGrowthPerSide = hasSpaceForBoosts ? _sideSpace - ReservedBoostWidth : _sideSpace;
            GrowTowards(shelf, _initialShelfWidth, neededGrowth, maxGrowthPerSide);
            shelf.AnchoredPosition = shelf.AnchoredPosition with { X = 0 };
        }

        // Extend the board to the right, so that it ends at the same distance from both edges of the window.
        var offset = -shelf.AnchoredPosition.X;
        shelfBoard.SizeDelta = shelfBoard.SizeDelta with { X = 2 * offset };
        shelfBoard.AnchoredPosition = shelfBoard.AnchoredPosition with { X = offset };
    }

    /// <summary>
    /// Places the boost buttons beside the shelf or on it. They are aligned to the end of the shelf, so that they do not move when a button
    /// appears or disappears.
    /// </summary>
    /// <param name="growth">How far the shelf extends beyond its initial width on the right, in canvas units.</param>
    private void UpdateBoosts(float growth)
    {
        var freeSpace = _sideSpace - growth - (2 * BoostMargin);
        var fittingScale = MathF.Min(1, freeSpace / MathF.Max(1, boosts.Size.X));
        var isBesideShelf = fittingScale >= MinBoostScale;

        Vector2 targetPosition;
        if (isBesideShelf)
        {
            var y = Layout.IsWide ? BoostYOnBoard : BoostYOnWater;
            targetPosition = new Vector2(growth + BoostMargin + (_initialShelfWidth / 2), y);
        }
        else
        {
            targetPosition = _initialBoostPosition + new Vector2(growth, 0);
        }

        var targetScale = isBesideShelf ? fittingScale : BoostScaleOnShelf;
        AlignBoosts(isBesideShelf ? LeftPivot : RightPivot);

        var step = GetStepFraction(Vector2.Distance(boosts.AnchoredPosition, targetPosition));
        boosts.AnchoredPosition = Vector2.Lerp(boosts.AnchoredPosition, targetPosition, step);
        boosts.Object.LocalScale = Vector3.Lerp(boosts.Object.LocalScale, new Vector3(targetScale), step);
    }

    /// <summary>Sets the horizontal pivot of the row of boost buttons without moving the row.</summary>
    private void AlignBoosts(float pivotX)
    {
        if (boosts.Pivot.X != pivotX)
        {
            boosts.AnchoredPosition += new Vector2((pivotX - boosts.Pivot.X) * boosts.Size.X * boosts.Object.LocalScale.X, 0);
            boosts.Pivot = boosts.Pivot with { X = pivotX };
        }
    }

    /// <summary>
    /// Positions the shop counter and the orders on it. The counter is wide enough for all orders, so that they do not move when others
    /// appear or disappear.
    /// </summary>
    /// <remarks>
    /// Until the lesson about seeds is completed, there is no counter, and the orders themselves are centred. In a wide window, the
    /// counter starts at the left and is only as wide as its orders.
    /// </remarks>
    private void UpdateOrders()
    {
        var hasCounter = Lessons.IsDone(Lessons.Seed);
        var rowWidth = GetContentWidth(orders);
        var counterWidth = FullOrderRowWidth + GetWidthBeforeOrders();
        var rowStart = (Screen.Width - (hasCounter ? counterWidth : rowWidth)) / 2;
        if (hasCounter && Layout.IsWide)
        {
            counterWidth = rowWidth;
            rowStart = -Overhang;
        }

        // Move the row to the left if it would not fit otherwise.
        var spaceRightOfScreen = Rendering.Window.Right - Screen.Width;
        var lastFittingStart = Screen.Width + spaceRightOfScreen - rowWidth;
        rowStart = Math.Clamp(MathF.Min(rowStart, lastFittingStart), -_sideSpace, _sideSpace);

        counter.Size = counter.Size with { X = MoveTowards(counter.Size.X, counterWidth) };

        // The row's start is relative to the left edge of the game area, but the counter's position is relative to the centre.
        var counterOffset = Layout.IsWide ? rowStart + ((counter.Size.X - Screen.Width) / 2) : 0;
        counter.AnchoredPosition = counter.AnchoredPosition with { X = counterOffset };
        counter.Object.SetActive(hasCounter);

        // The row extends to the edge of the window, so that cards are cut off only there.
        orders.SizeDelta = orders.SizeDelta with { X = MoveTowards(orders.SizeDelta.X, spaceRightOfScreen - rowStart) };
        orders.AnchoredPosition = orders.AnchoredPosition with { X = spaceRightOfScreen - (orders.SizeDelta.X / 2) };
    }

    /// <summary>
    /// Returns the total width of the visible cards to the left of the orders: the special offer and the daily challenge.
    /// </summary>
    private float GetWidthBeforeOrders()
    {
        var cards = orders.Object.Get<ScrollView>()!.Content!.Object;
        var totalWidth = 0f;
        for (var i = 0; i < CardCountBeforeOrders; i++)
        {
            var card = cards.GetChild(i);
            var width = card.Get<UiTransform>()!.Size.X;
            if (card.ActiveSelf && width > 0)
            {
                totalWidth += width + CardGap;
            }
        }

        return totalWidth;
    }

    private static float GetContentWidth(UiTransform row) => row.Object.Get<ScrollView>()!.Content!.Size.X;

    /// <summary>Animates the width of an element towards its initial width plus the growth. Called each frame.</summary>
    /// <param name="maxGrowthPerSide">The maximum growth on each side, in canvas units.</param>
    private void GrowTowards(UiTransform element, float initialWidth, float growth, float maxGrowthPerSide)
    {
        var targetWidth = initialWidth + Math.Clamp(growth, 0, 2 * maxGrowthPerSide);
        element.SizeDelta = element.SizeDelta with { X = MoveTowards(element.SizeDelta.X, targetWidth) };
    }

    /// <summary>Returns the next value of a smooth movement from the current value to the target.</summary>
    private float MoveTowards(float current, float target) => float.Lerp(current, target, GetStepFraction(MathF.Abs(target - current)));

    /// <summary>Returns the fraction of the remaining distance to move in this frame, from 0 to 1.</summary>
    private float GetStepFraction(float distance)
    {
        var isInstant = !_isLaidOut || distance < 1;
        return isInstant ? 1 : MathF.Min(1, Time.UnscaledDeltaTime * MoveSpeed);
    }
}
