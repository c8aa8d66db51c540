using System.Numerics;

namespace Nexo;

/// <summary>Changes the look of all graphics on its object and below it together, without touching them.</summary>
public sealed class GraphicGroup : Component, IFadable
{
    public float Alpha { get; set; } = 1;

    /// <summary>Multiplies the colours of all.</summary>
    public Color Tint { get; set; } = Color.White;

    /// <summary>Stretches the picture about the middle of the rectangle; sizes and touches stay as they are.</summary>
    public Vector2 Squash { get; set; } = Vector2.One;

    /// <summary>False lets fingers through to what lies below the whole group.</summary>
    public bool IsTouchable { get; set; } = true;

    /// <summary>The next group above, as the canvas found it.</summary>
    internal GraphicGroup? Outer { get; set; }

    internal static bool LetsTouch(GraphicGroup? group)
    {
        for (; group != null; group = group.Outer)
        {
            if (!group.IsTouchable)
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>The colour that a group and all groups around it give.</summary>
    internal static Color TintOf(GraphicGroup? group)
    {
        var tint = Color.White;
        for (; group != null; group = group.Outer)
        {
            tint *= group.Tint.WithAlpha(group.Tint.A * group.Alpha);
        }

        return tint;
    }

    /// <summary>Where something of the group is seen, with the squash of it and of all groups around it.</summary>
    internal static Matrix3x2 Seen(Matrix3x2 world, GraphicGroup? group)
    {
        for (; group != null; group = group.Outer)
        {
            if (group.Squash != Vector2.One)
            {
                world *= group.SquashInWorld();
            }
        }

        return world;
    }

    protected override void OnEnabled() => Scene.Changed();

    protected override void OnDisabled() => Scene.Changed();

    private Matrix3x2 SquashInWorld()
    {
        var middle = Vector2.Transform(Object.Rectangle?.Area.Center ?? Vector2.Zero, Object.World);
        return Matrix3x2.CreateScale(Squash, middle);
    }
}
