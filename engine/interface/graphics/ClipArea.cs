using System.Numerics;

namespace Nexo;

/// <summary>Clips all descendants of its object to the rectangle of the object. Clipped parts can neither be seen nor touched.</summary>
public sealed class ClipArea : Component
{
    /// <summary>The margins around the rectangle. Content in these margins is visible but cannot be touched.</summary>
    internal Insets VisibleMargins { get; set; }

    /// <summary>The clip of the nearest ancestor that has one, or null. Set by the canvas.</summary>
    internal ClipArea? Outer { get; set; }

    /// <summary>The graphic group that the clipped elements belong to, set by the canvas.</summary>
    internal GraphicGroup? Group { get; set; }

    internal override void OnAttached() => Object.GetOrAdd<UiTransform>();

    /// <summary>Returns whether a world position is inside a clip and all clips that contain it.</summary>
    /// <param name="innermostClip">The clip to start with, or null if nothing is clipped.</param>
    internal static bool IsVisible(ClipArea? innermostClip, Vector2 worldPoint)
    {
        for (var clip = innermostClip; clip != null; clip = clip.Outer)
        {
            if (!GetBoundingBox(clip.Object.UiTransform!.Area, clip.Object.WorldMatrix).Contains(worldPoint))
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>Returns the visible area on the screen, limited by this clip and all clips that contain it.</summary>
    internal Rect GetVisibleArea(in Matrix3x2 toScreen)
    {
        var inner = Object.UiTransform!.Area;
        var outer = new Rect(
            inner.X - VisibleMargins.Left,
            inner.Y - VisibleMargins.Bottom,
            inner.Width + VisibleMargins.Left + VisibleMargins.Right,
            inner.Height + VisibleMargins.Bottom + VisibleMargins.Top);
        var area = GetBoundingBox(outer, GraphicGroup.ApplyVisualScale(Object.WorldMatrix, Group) * toScreen);
        return Outer == null ? area : area.Intersect(Outer.GetVisibleArea(toScreen));
    }

    protected override void OnEnabled() => Scene.MarkChanged();

    protected override void OnDisabled() => Scene.MarkChanged();

    /// <summary>Returns the axis-aligned bounding box of a transformed area.</summary>
    private static Rect GetBoundingBox(Rect area, in Matrix3x2 transform)
    {
        var corner = Vector2.Transform(new Vector2(area.X, area.Y), transform);
        var right = Vector2.TransformNormal(new Vector2(area.Width, 0), transform);
        var up = Vector2.TransformNormal(new Vector2(0, area.Height), transform);
        var lowerLeft = corner + Vector2.Min(right, Vector2.Zero) + Vector2.Min(up, Vector2.Zero);
        var size = Vector2.Abs(right) + Vector2.Abs(up);
        return new Rect(lowerLeft.X, lowerLeft.Y, size.X, size.Y);
    }
}
