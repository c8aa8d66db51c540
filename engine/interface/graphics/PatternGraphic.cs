using System.Numerics;

namespace Nexo;

/// <summary>Draws a drifting pattern over the whole visible area, above all previous elements of the canvas.</summary>
public sealed class PatternGraphic(DriftingPattern pattern) : Graphic
{
    internal override float Measure(int axis) => 0;

    internal override void Draw(DrawList list, in Matrix3x2 toWorld, Color tint)
    {
        pattern.Color = tint * Color;
        pattern.Draw(list);
    }
}
