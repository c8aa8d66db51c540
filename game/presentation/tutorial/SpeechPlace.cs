using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// The position of the character Hazel and her speech bubble in a wide window.
/// </summary>
/// <remarks>
/// The bubble is placed near the thing that the lesson explains, but does not hide what the player must touch, the path of the animated
/// hand or, if possible, the fields. Unless stated otherwise, positions are in canvas units from the centre of the screen.
/// </remarks>
internal sealed class SpeechPlace
{
    /// <summary>
    /// The width of the speech bubble. It is as narrow as a card, because a wide window has little space beside the fields.
    /// </summary>
    private const float Width = 680;

    /// <summary>The padding between the text and the edges of the speech bubble.</summary>
    private const float Sides = 88;
    private const float Ends = 66;

    /// <summary>The factor by which the text needs more space in a narrow bubble, because its lines are filled less evenly.</summary>
    private const float Loss = 1.15f;
    private const float Gap = 50;
    private const float Hand = 200;

    /// <summary>The height of the character above her speech bubble.</summary>
    internal const float HazelHeight = 300;

    /// <summary>The horizontal distance between the character and the centre of her speech bubble.</summary>
    private const float HazelAside = 170;
    private const float HazelSinks = 6;

    /// <summary>
    /// The costs of a position: for each square unit of a target or field that is hidden, and for each unit of distance from the target.
    /// </summary>
    private const float HidesTarget = 1000;
    private const float HidesField = 2;
    private const float IsAway = 150;

    private SpeechPlace(Rect speech, float guide, bool looksLeft) =>
        (Speech, Guide, LooksLeft) = (speech, new Vector2(guide, speech.Y + (speech.Height / 2) - HazelSinks), looksLeft);

    /// <summary>The centre and the size of the speech bubble, in units of the design frame.</summary>
    public Rect Speech { get; }

    /// <summary>The position of the character in the design frame.</summary>
    public Vector2 Guide { get; }

    public bool LooksLeft { get; }

    public static SpeechPlace Find(TutorialData lesson)
    {
        var size = new Vector2(Width, Ends + ((lesson.popupRect.Height - Ends) * (lesson.popupRect.Width - Sides) / (Width - Sides) * Loss));
        var fields = Fields();
        var targets = Targets(lesson);
        var target = targets.Count > 0 ? targets[0].Center : fields.Center;
        var window = Drawing.Window.Width / 2;
        var (low, high) = (WideDisplay.Covered.Bottom + Gap - (Canvas.Reference.Y / 2), (Canvas.Reference.Y / 2) - WideDisplay.Covered.Top);
        var (best, least) = (default(Rect), float.PositiveInfinity);
        var height = size.Y + HazelHeight;
        float[] rows = [target.Y - (height / 2), .. targets.Select(shown => shown.Y - height), .. targets.Select(static shown => shown.Top)];
        foreach (var x in Sideways(targets, fields, target, window))
        {
            foreach (var y in rows)
            {
                var left = Math.Clamp(x, Gap - window, MathF.Max(Gap - window, window - Gap - size.X));
                var place = new Rect(left, Math.Clamp(y, low, MathF.Max(low, high - height)), size.X, height);
                var cost = (HidesTarget * targets.Sum(shown => Overlap(shown, place))) + (HidesField * Overlap(fields, place))
                    + (IsAway * Vector2.Distance(place.Center, target));
                (best, least) = cost < least ? (place, cost) : (best, least);
            }
        }

        var middle = new Vector2(best.Center.X, best.Y + (size.Y / 2)) + (Canvas.Reference / 2);
        var looksLeft = target.X < best.Center.X;
        return new SpeechPlace(new Rect(middle.X, middle.Y, size.X, size.Y), middle.X + (looksLeft ? HazelAside : -HazelAside), looksLeft);
    }

    /// <summary>
    /// Returns the left edges of possible speech bubbles: above or beside the targets, beside the fields, and at the ends of the window.
    /// </summary>
    private static IEnumerable<float> Sideways(List<Rect> targets, Rect fields, Vector2 target, float window)
    {
        yield return target.X - (Width / 2);
        yield return -window;
        yield return window;
        foreach (var thing in targets.Append(fields))
        {
            yield return thing.X - Gap - Width;
            yield return thing.Right + Gap;
        }
    }

    /// <summary>Returns the areas that must stay visible: what the lesson highlights, and the path of the animated hand.</summary>
    private static List<Rect> Targets(TutorialData lesson)
    {
        var targets = new List<Rect>(lesson.showHighlight ? lesson.highlightRects ?? [] : []);
        targets.Reverse();
        if (lesson.showAnimation)
        {
            var (from, to) = (lesson.animationPosition, lesson.animation == "dragging_finger" ? lesson.endAnimationPosition : lesson.animationPosition);
            var low = Vector2.Min(from, to) - new Vector2(Hand / 2, Hand);
            var extent = Vector2.Max(from, to) + new Vector2(Hand, Hand / 4) - low;
            targets.Add(new Rect(low.X, low.Y, extent.X, extent.Y));
        }

        return targets;
    }

    private static Rect Fields()
    {
        var land = FarmView.LandOf(Pools.sharedInstance.game!.gridEntity!.gridConfig, static tile => tile.isBought);
        var canvas = Main.GetInstance().menuManager.Object.Get<Canvas>()!;
        var (low, high) = (canvas.WorldToCanvas(new Vector3(land.X, land.Y, 0)), canvas.WorldToCanvas(new Vector3(land.Right, land.Top, 0)));
        return new Rect(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    private static float Overlap(Rect a, Rect b) =>
        MathF.Max(0, MathF.Min(a.Right, b.Right) - MathF.Max(a.X, b.X)) * MathF.Max(0, MathF.Min(a.Top, b.Top) - MathF.Max(a.Y, b.Y));
}
