using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// Where Hazel speaks in a wide window: beside what she speaks of, clear of what the player is to touch and of the way of the hand, and where
/// possible of the fields. All places are canvas units from the middle of the screen.
/// </summary>
internal sealed class SpeechPlace
{
    /// <summary>As wide as a card: there is more height than on an upright screen, and less width beside the fields.</summary>
    private const float Width = 680;

    /// <summary>Between the words and the edge of their bubble.</summary>
    private const float Sides = 88;
    private const float Ends = 66;

    /// <summary>Fewer words fill a narrow line.</summary>
    private const float Loss = 1.15f;
    private const float Gap = 50;
    private const float Hand = 200;

    /// <summary>What Hazel takes above her words.</summary>
    internal const float HazelHeight = 300;

    /// <summary>How far from the middle of her words she stands.</summary>
    private const float HazelAside = 170;
    private const float HazelSinks = 6;

    /// <summary>What it costs to hide something, for each square unit, and to be far away, for each unit.</summary>
    private const float HidesTarget = 1000;
    private const float HidesField = 2;
    private const float IsAway = 150;

    private SpeechPlace(Rect speech, float guide, bool looksLeft) =>
        (Speech, Guide, LooksLeft) = (speech, new Vector2(guide, speech.Y + (speech.Height / 2) - HazelSinks), looksLeft);

    /// <summary>The middle of the words in the design frame, and their size.</summary>
    public Rect Speech { get; }

    /// <summary>Where Hazel stands in the design frame.</summary>
    public Vector2 Guide { get; }

    public bool LooksLeft { get; }

    public static SpeechPlace Find(TutorialData lesson)
    {
        var size = new Vector2(Width, Ends + ((lesson.popupRect.Height - Ends) * (lesson.popupRect.Width - Sides) / (Width - Sides) * Loss));
        var fields = Fields();
        var targets = Targets(lesson);
        var target = targets.Count > 0 ? targets[0].Center : fields.Center;
        var window = Drawing.Window.Width / 2;
        var (low, high) = (WideDisplay.Covered.Bottom + Gap - (Canvas.ReferenceSize.Y / 2), (Canvas.ReferenceSize.Y / 2) - WideDisplay.Covered.Top);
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

        var middle = new Vector2(best.Center.X, best.Y + (size.Y / 2)) + (Canvas.ReferenceSize / 2);
        var looksLeft = target.X < best.Center.X;
        return new SpeechPlace(new Rect(middle.X, middle.Y, size.X, size.Y), middle.X + (looksLeft ? HazelAside : -HazelAside), looksLeft);
    }

    /// <summary>Left edges of words that stand beside one thing or another, over it, or at an end of the window.</summary>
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

    /// <summary>What the player is to see or touch, and where the hand goes.</summary>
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
