using System.Numerics;

namespace Nexo;

/// <summary>Lays a drifting pattern over what stands before it in an interface, as far as one sees.</summary>
public sealed class PatternSheet(DriftingPattern pattern) : Graphic
{
    internal override float Measure(int axis) => 0;

    internal override void Draw(DrawList list, in Matrix3x2 world, Color tint)
    {
        pattern.Color = tint * Color;
        pattern.Draw(list);
    }
}
