using System.Numerics;

namespace Nexo;

/// <summary>Stands around the view where the window reaches beyond it: to both sides, and below.</summary>
public sealed class ViewFrame : Renderer
{
    /// <summary>An upright beam, its left edge at the view; it is stretched along the window, mirrored and turned for the other sides.</summary>
    public Sprite? Beam { get; set; }

    public override void Draw(DrawList list)
    {
        if (Beam == null || !Matrix3x2.Invert(list.View, out var toWorld))
        {
            return;
        }

        var (view, window) = (list.ViewArea, list.Clips[0]);
        DrawBeam(new Vector2(view.X, window.Y), -Vector2.UnitX, Vector2.UnitY, window.Height);
        DrawBeam(new Vector2(view.Right, window.Y), Vector2.UnitX, Vector2.UnitY, window.Height);
        DrawBeam(new Vector2(window.X, view.Y), -Vector2.UnitY, Vector2.UnitX, window.Width);

        void DrawBeam(Vector2 start, Vector2 outwards, Vector2 along, float length) =>
            list.Add(Beam, new Rect(0, 0, Beam.Size.X, length), 1, new Matrix3x2(outwards.X, outwards.Y, along.X, along.Y, start.X, start.Y) * toWorld, Color.White);
    }
}
