using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Uses the room beside the screen in a wide window: orders and seeds spread over it, and the signs with boosts leave the edge of the
/// shelf and stand behind all that lies on it.
/// </summary>
public sealed class WideDisplay(Rectangle orders, Rectangle counter, Rectangle shelf, Rectangle board, Rectangle seeds, Rectangle signs) : Component
{
    private const float Gap = 24;

    /// <summary>How high the signs stand beside the shelf, on the water, and on the board that runs on below them in a wide window.</summary>
    private const float OnWater = 20;
    private const float OnBoard = 44;

    /// <summary>What two signs take. It is kept free for them also while there is none, so that no seed moves away from under a finger.</summary>
    private const float RoomForSigns = 360;

    /// <summary>The size of the signs where they stand on the edge of the shelf, so that they hide no plant behind it.</summary>
    private const float OnShelf = 0.72f;

    /// <summary>Where they would have to be still smaller beside the shelf, they stand on it.</summary>
    private const float Smallest = 0.6f;

    /// <summary>The length of a row of as many customers as ever come, without the cards before them.</summary>
    private const float FullRow = 2204;
    private const int CardsBefore = 2;
    private const float BetweenCards = 12;

    /// <summary>How far the purse, the tools and the first customer move out in a wide window. Further apart they would not belong together.</summary>
    private const float Furthest = 740;

    /// <summary>How far the shelf of a wide window stands to the left, where the window has room for that.</summary>
    private const float TowardsFields = 276;

    /// <summary>Before the first seed, and what the sickle and the storage take behind the last one, on the shelf of a wide window.</summary>
    private const float BeforeSeeds = 34;
    private const float BehindSeeds = 396;

    /// <summary>The larger, the faster everything glides to a new place.</summary>
    private const float Haste = 18;

    private readonly float _shelf = shelf.SizeDelta.X;
    private readonly Vector2 _place = signs.AnchoredPosition;
    private float _room;
    private bool _isPlaced;

    /// <summary>What the display covers above and below the farm in a wide window, in units of the canvas, with or without a banner.</summary>
    public static Insets Covered => new(0, 270, 0, 350);

    /// <summary>By how much the banner pushes everything down. In a wide window it stands between purse and tools.</summary>
    public static float RoomForBanner => Layout.IsWide ? 0 : GameServices.GetAdManager().RoomForBanner;

    /// <summary>By how much the upper row is broader at either side than the screen; see <see cref="Covered"/>.</summary>
    public static float Reach => MathF.Min(Layout.SideMargin, Furthest);

    /// <summary>What may be used at either side of the screen.</summary>
    public static float Room => -Drawing.Window.X;

    /// <summary>Where the orders and their bubbles end to the left and to the right, in the world.</summary>
    public static (float Left, float Right) Edges =>
        (Camera.Main.ScreenToWorld(new Vector2(-Room, 0)).X, Camera.Main.ScreenToWorld(new Vector2(Screen.Width + Room, 0)).X);

    protected override void OnEnabled() => _isPlaced = false;

    protected override void OnLateUpdate() => Arrange();

    /// <summary>Brings everything nearer to its place; when the display has just appeared, at once.</summary>
    public void Arrange()
    {
        _isPlaced &= _room == Room;
        _room = Room;
        PlaceOrders();
        PlaceShelf();
        if (!_isPlaced)
        {
            seeds.Object.Get<ScrollView>()!.MoveInsideView();
        }

        PlaceSigns(shelf.AnchoredPosition.X + ((shelf.SizeDelta.X - _shelf) / 2));
        _isPlaced = true;
    }

    /// <summary>Lets the seeds fill their list: they stand between the storage and the sickle, and in a wide window before both of them.</summary>
    public static void PlaceSeeds(UiBuilder seeds)
    {
        if (Layout.IsWide)
        {
            seeds.FillWidth((BeforeSeeds + BehindSeeds) / 2).Offset((BeforeSeeds - BehindSeeds) / 2);
        }
        else
        {
            seeds.FillWidth(215);
        }
    }

    /// <summary>The shelf is as long as its seeds need. In a wide window it stands a little to the left, which brings the sickle near the fields.</summary>
    private void PlaceShelf()
    {
        var hidden = LengthOf(seeds) - seeds.Size.X + shelf.SizeDelta.X - _shelf;
        if (Layout.IsWide)
        {
            Widen(shelf, _shelf, hidden, _room - (RoomForSigns / 2));
            var beside = _room - ((shelf.SizeDelta.X - _shelf) / 2);
            shelf.AnchoredPosition = shelf.AnchoredPosition with { X = -MathF.Min(TowardsFields, beside) };
        }
        else
        {
            Widen(shelf, _shelf, hidden, _room > 2 * RoomForSigns ? _room - RoomForSigns : _room);
            shelf.AnchoredPosition = shelf.AnchoredPosition with { X = 0 };
        }

        // At the right the board runs on to the same distance from the edge of the window as at the left.
        var aside = -shelf.AnchoredPosition.X;
        board.SizeDelta = board.SizeDelta with { X = 2 * aside };
        board.AnchoredPosition = board.AnchoredPosition with { X = aside };
    }

    /// <summary>
    /// Beside the shelf the signs begin at its end, on the shelf they end there, so that one that comes or goes does not move them.
    /// </summary>
    private void PlaceSigns(float growth)
    {
        var fit = MathF.Min(1, (_room - growth - (2 * Gap)) / MathF.Max(1, signs.Size.X));
        var isBeside = fit >= Smallest;
        var (pivot, place, size) = isBeside
            ? (0, new Vector2(growth + Gap + (_shelf / 2), Layout.IsWide ? OnBoard : OnWater), fit)
            : (1, _place + new Vector2(growth, 0), OnShelf);
        if (signs.Pivot.X != pivot)
        {
            signs.AnchoredPosition += new Vector2((pivot - signs.Pivot.X) * signs.Size.X * signs.Object.LocalScale.X, 0);
            signs.Pivot = signs.Pivot with { X = pivot };
        }

        var step = Step(Vector2.Distance(signs.AnchoredPosition, place));
        signs.AnchoredPosition = Vector2.Lerp(signs.AnchoredPosition, place, step);
        signs.Object.LocalScale = Vector3.Lerp(signs.Object.LocalScale, new Vector3(size), step);
    }

    /// <summary>
    /// The customers stand along a counter in the middle, from its left end on, so that none moves away from under a finger when others come or
    /// go. The very first ones stand in the middle themselves.
    /// </summary>
    private void PlaceOrders()
    {
        var (length, full, end) = (LengthOf(orders), FullRow + LengthBefore(), Drawing.Window.Right - Screen.Width);
        var isOpen = Lessons.IsDone(Lessons.Seed);
        var start = (Screen.Width - (isOpen ? full : length)) / 2;
        if (isOpen && Layout.IsWide)
        {
            (start, full) = (-Reach, length);
        }

        start = Math.Clamp(MathF.Min(start, Screen.Width + end - length), -_room, _room);
        counter.Size = counter.Size with { X = Near(counter.Size.X, full) };
        counter.AnchoredPosition = counter.AnchoredPosition with { X = Layout.IsWide ? start + ((counter.Size.X - Screen.Width) / 2) : 0 };
        counter.Object.SetActive(isOpen);
        orders.SizeDelta = orders.SizeDelta with { X = Near(orders.SizeDelta.X, end - start) };
        orders.AnchoredPosition = orders.AnchoredPosition with { X = end - (orders.SizeDelta.X / 2) };
    }

    /// <summary>What the offer and the challenge of the day take.</summary>
    private float LengthBefore()
    {
        var cards = orders.Object.Get<ScrollView>()!.Content!.Object;
        var length = 0f;
        for (var i = 0; i < CardsBefore; i++)
        {
            var card = cards.GetChild(i).Get<Rectangle>()!.Size.X;
            length += cards.GetChild(i).ActiveSelf && card > 0 ? card + BetweenCards : 0;
        }

        return length;
    }

    private static float LengthOf(Rectangle row) => row.Object.Get<ScrollView>()!.Content!.Size.X;

    /// <param name="most">By how much the part may grow to either side.</param>
    private void Widen(Rectangle part, float least, float wish, float most) =>
        part.SizeDelta = part.SizeDelta with { X = Near(part.SizeDelta.X, least + Math.Clamp(wish, 0, 2 * most)) };

    private float Near(float now, float then) => float.Lerp(now, then, Step(MathF.Abs(then - now)));

    /// <summary>The share of a way that is done in this frame.</summary>
    private float Step(float way) => !_isPlaced || way < 1 ? 1 : MathF.Min(1, Time.UnscaledDeltaTime * Haste);
}
