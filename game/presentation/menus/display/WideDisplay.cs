using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Lays out orders, seeds and boost buttons for the current window size. In a wide window, they use the space beside the screen, and the
/// boost buttons move from the edge of the shelf to its end.
/// </summary>
public sealed class WideDisplay(
    Rectangle orders, Rectangle counter, Rectangle shelf, Rectangle board, Rectangle seeds, Rectangle signs) : Component
{
    private const float Gap = 24;

    /// <summary>
    /// The vertical positions of the boost buttons beside the shelf: over water, and on the extended shelf of a wide window.
    /// </summary>
    private const float OnWater = 20;
    private const float OnBoard = 44;

    /// <summary>
    /// The width of two boost buttons. This space is reserved even without buttons, so that seeds do not move when a button appears.
    /// </summary>
    private const float RoomForSigns = 360;

    /// <summary>
    /// The scale of the boost buttons on the edge of the shelf. They are smaller there, to keep the plants behind them visible.
    /// </summary>
    private const float OnShelf = 0.72f;

    /// <summary>
    /// The minimum scale of the boost buttons beside the shelf. If they need to be smaller to fit, they are placed on the shelf.
    /// </summary>
    private const float Smallest = 0.6f;

    /// <summary>The width of a row with the maximum number of orders, without the cards before the orders.</summary>
    private const float FullRow = 2204;
    private const int CardsBefore = 2;
    private const float BetweenCards = 12;

    /// <summary>
    /// The maximum distance that gold counter, tools and orders move outwards in a wide window, so that they still look related.
    /// </summary>
    private const float Furthest = 740;

    /// <summary>How far the shelf moves to the left in a wide window that has enough space.</summary>
    private const float TowardsFields = 276;

    /// <summary>The space on the shelf of a wide window before the first seed, and after the last seed for harvester and storage.</summary>
    private const float BeforeSeeds = 34;
    private const float BehindSeeds = 396;

    /// <summary>How fast parts move to a new position. The value is multiplied by the frame time.</summary>
    private const float Haste = 18;

    private readonly float _shelf = shelf.SizeDelta.X;
    private readonly Vector2 _place = signs.AnchoredPosition;
    private float _room;
    private bool _isPlaced;

    /// <summary>
    /// The areas above and below the farm that the display covers in a wide window, in canvas units. The banner does not change them.
    /// </summary>
    public static Insets Covered => new(0, 270, 0, 350);

    /// <summary>
    /// The height by which the banner moves the display down. In a wide window, the banner fits between gold counter and tools.
    /// </summary>
    public static float RoomForBanner => Layout.IsWide ? 0 : GameServices.GetAdManager().RoomForBanner;

    /// <summary>How far the top row extends beyond the screen on each side, in canvas units.</summary>
    public static float Reach => MathF.Min(Layout.Beside, Furthest);

    /// <summary>The width of the usable space beside the screen on each side.</summary>
    public static float Room => -Drawing.Window.X;

    /// <summary>The left and right limits of orders and their tooltips, in world coordinates.</summary>
    public static (float Left, float Right) Edges =>
        (Camera.Main.ScreenToWorld(new Vector2(-Room, 0)).X, Camera.Main.ScreenToWorld(new Vector2(Screen.Width + Room, 0)).X);

    protected override void OnEnabled() => _isPlaced = false;

    protected override void OnLateUpdate() => Arrange();

    /// <summary>
    /// Moves everything closer to its target position, or directly to it if the display has just appeared or the window was resized.
    /// </summary>
    public void Arrange()
    {
        if (_room != Room)
        {
            _room = Room;
            _isPlaced = false;
        }

        PlaceOrders();
        PlaceShelf();
        if (!_isPlaced)
        {
            seeds.Object.Get<ScrollView>()!.StayInside();
        }

        PlaceSigns(shelf.AnchoredPosition.X + ((shelf.SizeDelta.X - _shelf) / 2));
        _isPlaced = true;
    }

    /// <summary>Sizes the list of seeds: between storage and harvester, or in a wide window to the left of both.</summary>
    public static void PlaceSeeds(UiBuilder seeds)
    {
        if (Layout.IsWide)
        {
            seeds.Wide((BeforeSeeds + BehindSeeds) / 2).Shift((BeforeSeeds - BehindSeeds) / 2);
        }
        else
        {
            seeds.Wide(215);
        }
    }

    /// <summary>
    /// Makes the shelf as long as its seeds need. In a wide window, the shelf is moved to the left, which brings the harvester closer to
    /// the fields.
    /// </summary>
    private void PlaceShelf()
    {
        var hiddenWidth = LengthOf(seeds) - seeds.Size.X + shelf.SizeDelta.X - _shelf;
        if (Layout.IsWide)
        {
            Widen(shelf, _shelf, hiddenWidth, _room - (RoomForSigns / 2));
            var freeSpace = _room - ((shelf.SizeDelta.X - _shelf) / 2);
            shelf.AnchoredPosition = shelf.AnchoredPosition with { X = -MathF.Min(TowardsFields, freeSpace) };
        }
        else
        {
            var hasRoomForSigns = _room > 2 * RoomForSigns;
            Widen(shelf, _shelf, hiddenWidth, hasRoomForSigns ? _room - RoomForSigns : _room);
            shelf.AnchoredPosition = shelf.AnchoredPosition with { X = 0 };
        }

        // Extend the board to the right, so that it ends at the same distance from both edges of the window.
        var offset = -shelf.AnchoredPosition.X;
        board.SizeDelta = board.SizeDelta with { X = 2 * offset };
        board.AnchoredPosition = board.AnchoredPosition with { X = offset };
    }

    /// <summary>
    /// Places the boost buttons beside the shelf or on it. They are aligned to the end of the shelf, so that they do not move when a button
    /// appears or disappears.
    /// </summary>
    /// <param name="growth">How far the shelf extends beyond its initial width on the right.</param>
    private void PlaceSigns(float growth)
    {
        var freeSpace = _room - growth - (2 * Gap);
        var scale = MathF.Min(1, freeSpace / MathF.Max(1, signs.Size.X));
        var pivot = 0;
        Vector2 target;
        if (scale >= Smallest)
        {
            target = new Vector2(growth + Gap + (_shelf / 2), Layout.IsWide ? OnBoard : OnWater);
        }
        else
        {
            pivot = 1;
            scale = OnShelf;
            target = _place + new Vector2(growth, 0);
        }

        if (signs.Pivot.X != pivot)
        {
            // Changing the pivot must not move the buttons.
            signs.AnchoredPosition += new Vector2((pivot - signs.Pivot.X) * signs.Size.X * signs.Object.LocalScale.X, 0);
            signs.Pivot = signs.Pivot with { X = pivot };
        }

        var step = Step(Vector2.Distance(signs.AnchoredPosition, target));
        signs.AnchoredPosition = Vector2.Lerp(signs.AnchoredPosition, target, step);
        signs.Object.LocalScale = Vector3.Lerp(signs.Object.LocalScale, new Vector3(scale), step);
    }

    /// <summary>
    /// Places the orders along a centred counter, starting at its left end, so that they do not move when other orders appear or disappear.
    /// During the first lesson, the orders themselves are centred.
    /// </summary>
    private void PlaceOrders()
    {
        var rowWidth = LengthOf(orders);
        var counterWidth = FullRow + LengthBefore();
        var rightEdge = Drawing.Window.Right - Screen.Width;
        var hasCounter = Lessons.IsDone(Lessons.Seed);
        var start = (Screen.Width - (hasCounter ? counterWidth : rowWidth)) / 2;
        if (hasCounter && Layout.IsWide)
        {
            start = -Reach;
            counterWidth = rowWidth;
        }

        // Move the row to the left if it would not fit otherwise.
        start = Math.Clamp(MathF.Min(start, Screen.Width + rightEdge - rowWidth), -_room, _room);

        counter.Size = counter.Size with { X = Near(counter.Size.X, counterWidth) };
        var counterOffset = Layout.IsWide ? start + ((counter.Size.X - Screen.Width) / 2) : 0;
        counter.AnchoredPosition = counter.AnchoredPosition with { X = counterOffset };
        counter.Object.SetActive(hasCounter);

        orders.SizeDelta = orders.SizeDelta with { X = Near(orders.SizeDelta.X, rightEdge - start) };
        orders.AnchoredPosition = orders.AnchoredPosition with { X = rightEdge - (orders.SizeDelta.X / 2) };
    }

    /// <summary>Returns the width of the visible cards before the orders: the special offer and the daily challenge.</summary>
    private float LengthBefore()
    {
        var cards = orders.Object.Get<ScrollView>()!.Content!.Object;
        var length = 0f;
        for (var i = 0; i < CardsBefore; i++)
        {
            var card = cards.Child(i);
            var width = card.Get<Rectangle>()!.Size.X;
            if (card.ActiveSelf && width > 0)
            {
                length += width + BetweenCards;
            }
        }

        return length;
    }

    private static float LengthOf(Rectangle row) => row.Object.Get<ScrollView>()!.Content!.Size.X;

    /// <param name="most">The maximum growth on each side.</param>
    private void Widen(Rectangle part, float initialWidth, float growth, float most)
    {
        var target = initialWidth + Math.Clamp(growth, 0, 2 * most);
        part.SizeDelta = part.SizeDelta with { X = Near(part.SizeDelta.X, target) };
    }

    private float Near(float current, float target) => float.Lerp(current, target, Step(MathF.Abs(target - current)));

    /// <summary>Returns the share of a distance to move in this frame, from 0 to 1.</summary>
    private float Step(float distance)
    {
        var isInstant = !_isPlaced || distance < 1;
        return isInstant ? 1 : MathF.Min(1, Time.UnscaledDeltaTime * Haste);
    }
}
