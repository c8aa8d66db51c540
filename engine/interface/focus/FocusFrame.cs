using System.Numerics;

namespace Nexo;

/// <summary>Draws the frame around the focused element.</summary>
internal static class FocusFrame
{
    private const float Gap = 10;
    private const float FullHeight = 70;
    private const float Thinnest = 0.4f;
    private const float Jump = 24;
    private const float JumpSeconds = 0.15f;

    private static FocusState Own => Stage.Current.Focus;

    /// <summary>The element with the frame, or null.</summary>
    public static Rectangle? Part => Own is { IsFramed: true, Present: { } stop } ? stop.Rectangle : null;

    public static bool IsOn(Canvas canvas) => Part?.Canvas == canvas;

    /// <summary>Enlarges an area by the gap between an element and its frame.</summary>
    public static Rect Around(Rect area) => Around(area, Gap);

    /// <summary>Draws the frame, which shrinks and fades in after the focus has moved.</summary>
    public static void Draw(DrawList list, in Matrix3x2 world)
    {
        if (Resources.Sprite("ui/focus") is { } frame && Own.Present is { } stop)
        {
            var late = MathF.Max(0, 1 - ((Time.RealTime - Own.MovedAt) / JumpSeconds));
            var area = stop.Owner.FocusArea(stop.Number);

            // The frame is thinner around links, which are surrounded by other text.
            var size = Math.Clamp(area.Height / FullHeight, Thinnest, 1);
            list.Add(frame, Around(area, (Gap * size) + (Jump * late)), size, world, Color.White.WithAlpha(1 - late));
        }
    }

    private static Rect Around(Rect area, float gap) => new(area.X - gap, area.Y - gap, area.Width + (2 * gap), area.Height + (2 * gap));
}
