using System.Numerics;

namespace Nexo;

/// <summary>Changes the colour, opacity and scale of all graphics on and below its object.</summary>
public sealed class GraphicGroup : Component, IFadable
{
    public float Alpha { get; set; } = 1;

    /// <summary>The colour that all graphics are multiplied by.</summary>
    public Color Tint { get; set; } = Color.White;

    /// <summary>The scale at which the group is drawn, around the centre of its rectangle. Layout and touch areas do not change.</summary>
    public Vector2 VisualScale { get; set; } = Vector2.One;

    /// <summary>Whether the graphics can be touched. If not, touches reach the elements below the group.</summary>
    public bool IsTouchable { get; set; } = true;

    /// <summary>The graphic group of the nearest ancestor that has one, or null. Set by the canvas.</summary>
    internal GraphicGroup? Outer { get; set; }

    /// <summary>Returns whether a group and all groups that contain it can be touched.</summary>
    internal static bool CanTouch(GraphicGroup? innermostGroup)
    {
        for (var group = innermostGroup; group != null; group = group.Outer)
        {
            if (!group.IsTouchable)
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>Returns the combined tint of a group and all groups around it.</summary>
    internal static Color GetTint(GraphicGroup? innermostGroup)
    {
        var tint = Color.White;
        for (var group = innermostGroup; group != null; group = group.Outer)
        {
            tint *= group.Tint.WithAlpha(group.Tint.A * group.Alpha);
        }

        return tint;
    }

    /// <summary>Applies the visual scale of a group and all groups around it to a transformation.</summary>
    internal static Matrix3x2 ApplyVisualScale(Matrix3x2 toWorld, GraphicGroup? innermostGroup)
    {
        for (var group = innermostGroup; group != null; group = group.Outer)
        {
            if (group.VisualScale != Vector2.One)
            {
                toWorld *= group.GetVisualScaleInWorld();
            }
        }

        return toWorld;
    }

    protected override void OnEnabled() => Scene.MarkChanged();

    protected override void OnDisabled() => Scene.MarkChanged();

    private Matrix3x2 GetVisualScaleInWorld()
    {
        var center = Vector2.Transform(Object.UiTransform?.Area.Center ?? Vector2.Zero, Object.WorldMatrix);
        return Matrix3x2.CreateScale(VisualScale, center);
    }
}
