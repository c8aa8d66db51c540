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
    private readonly float _shelf = shelf.SizeDelta.X;
    private readonly Vector2 _place = signs.AnchoredPosition;

    /// <summary>What there is to use at either side of the screen.</summary>
    public static float Room =>
        Main.tutorialController is null or { activeTutorial: null } && Lessons.IsDone(Lessons.Goodbye) ? -Drawing.Window.X : 0;

    protected override void OnLateUpdate()
    {
        var beside = Room;
        Widen(orders, 0, Hidden(orders) + orders.SizeDelta.X, 2 * beside);

        // The signs come first, because what covers the farm is in the way.
        var room = signs.Size.X + (2 * Gap);
        var besideSigns = room < beside ? beside - room : beside;
        Widen(shelf, _shelf, Hidden(seeds) + shelf.SizeDelta.X - _shelf, 2 * besideSigns);
        var way = (shelf.SizeDelta.X / 2) + room - Gap;
        signs.AnchoredPosition = room < beside ? new Vector2(way, Shore) : _place;
    }

    /// <summary>How much longer a row is than a screen shows of it.</summary>
    private static float Hidden(Rectangle row) => row.Object.Get<ScrollView>()!.Content!.Size.X - row.Size.X;

    private static void Widen(Rectangle part, float least, float wish, float most) =>
        part.SizeDelta = part.SizeDelta with { X = least + Math.Clamp(wish, 0, most) };
}
