using System.Numerics;

namespace Nexo;

/// <summary>Draws the frame around the focused element.</summary>
internal static class FocusFrame
{
    private const float Gap = 10;
    private const float FullHeight = 70;
    private const float MinScale = 0.4f;
    private const float InitialExtraGap = 24;
    private const float AppearSeconds = 0.15f;

    private static FocusState CurrentState => Stage.Current.Focus;

    /// <summary>The element that is surrounded by the focus frame, or null.</summary>
    public static UiTransform? FramedElement => CurrentState.IsFocusFrameVisible ? CurrentState.CurrentStop?.UiTransform : null;

    public static bool IsOnCanvas(Canvas canvas) => FramedElement?.Canvas == canvas;

    /// <summary>Enlarges the area of an element by the gap between the element and the focus frame.</summary>
    public static Rect GetFrameArea(Rect area) => GetFrameArea(area, Gap);

    /// <summary>Draws the frame around the focused element. After the focus has moved, the frame shrinks and fades in.</summary>
    public static void Draw(DrawList list, in Matrix3x2 toWorld)
    {
        var sprite = Resources.FindSprite("ui/focus");
        if (sprite == null || CurrentState.CurrentStop is not { } stop)
        {
            return;
        }

        // Falls from 1 to 0 while the frame appears.
        var remainingAnimation = MathF.Max(0, 1 - ((Time.RealTime - CurrentState.MovedAt) / AppearSeconds));
        var area = stop.Owner.GetFocusArea(stop.Index);

        // The frame is thinner around links, which are surrounded by other text.
        var scale = Math.Clamp(area.Height / FullHeight, MinScale, 1);
        var gap = (Gap * scale) + (InitialExtraGap * remainingAnimation);
        list.Add(sprite, GetFrameArea(area, gap), scale, toWorld, Color.White.WithAlpha(1 - remainingAnimation));
    }

    private static Rect GetFrameArea(Rect area, float gap) =>
        new(area.X - gap, area.Y - gap, area.Width + (2 * gap), area.Height + (2 * gap));
}
