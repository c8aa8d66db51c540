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
    public static Rectangle? Part => Own.IsFramed ? Own.Present?.Rectangle : null;

    public static bool IsOn(Canvas canvas) => Part?.Canvas == canvas;

    /// <summary>Enlarges an area by the gap between an element and its frame.</summary>
    public static Rect Around(Rect area) => Around(area, Gap);

    /// <summary>Draws the frame, which shrinks and fades in after the focus has moved.</summary>
    public static void Draw(DrawList list, in Matrix3x2 world)
    {
        var sprite = Resources.Sprite("ui/focus");
        if (sprite == null || Own.Present is not { } stop)
        {
            return;
        }

        // Falls from 1 to 0 while the frame appears.
        var remainingJump = MathF.Max(0, 1 - ((Time.RealTime - Own.MovedAt) / JumpSeconds));
        var area = stop.Owner.FocusArea(stop.Number);

        // The frame is thinner around links, which are surrounded by other text.
        var scale = Math.Clamp(area.Height / FullHeight, Thinnest, 1);
        var gap = (Gap * scale) + (Jump * remainingJump);
        list.Add(sprite, Around(area, gap), scale, world, Color.White.WithAlpha(1 - remainingJump));
    }

    private static Rect Around(Rect area, float gap) => new(area.X - gap, area.Y - gap, area.Width + (2 * gap), area.Height + (2 * gap));
}
