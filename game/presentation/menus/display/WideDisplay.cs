using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Uses the room beside the screen in a wide window: orders and seeds spread over it, and the signs with boosts leave the farm and stand
/// on the water beside the shelf. During a lesson all is where it points to.
/// </summary>
public sealed class WideDisplay(Rectangle orders, Rectangle shelf, Rectangle seeds, Rectangle signs) : Component
{
    private const float Gap = 24;
    private const float Shore = 20;

    /// <summary>What two signs take. It is kept free for them also while there is none, so that no seed moves away from under a finger.</summary>
    private const float RoomForSigns = 360;

    private readonly float _shelf = shelf.SizeDelta.X;
    private readonly Vector2 _place = signs.AnchoredPosition;
    private float _room;
    private float _longest;

    /// <summary>What there is to use at either side of the screen.</summary>
    public static float Room =>
        Main.tutorialController is null or { activeTutorial: null } && Lessons.IsDone(Lessons.Goodbye) ? -Drawing.Window.X : 0;

    protected override void OnLateUpdate()
    {
        if (_room != Room)
        {
            (_room, _longest) = (Room, 0);
        }

        // The row is in the middle, but stays where it is when an order goes.
        _longest = MathF.Max(_longest, LengthOf(orders));
        Widen(orders, 0, _longest - Screen.Width);

        var besideShelf = _room > RoomForSigns ? _room - RoomForSigns : _room;
        var hidden = LengthOf(seeds) - seeds.Size.X + shelf.SizeDelta.X - _shelf;
        Widen(shelf, _shelf, MathF.Min(hidden, 2 * besideShelf));

        var way = ((shelf.SizeDelta.X - _shelf) / 2) + signs.Size.X + (2 * Gap);
        signs.AnchoredPosition = way <= _room ? new Vector2(way - Gap + (_shelf / 2), Shore) : _place;
    }

    private static float LengthOf(Rectangle row) => row.Object.Get<ScrollView>()!.Content!.Size.X;

    private void Widen(Rectangle part, float least, float wish) =>
        part.SizeDelta = part.SizeDelta with { X = least + Math.Clamp(wish, 0, 2 * _room) };
}
