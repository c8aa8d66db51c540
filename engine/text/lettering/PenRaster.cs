using System.Numerics;

namespace Nexo;

/// <summary>Rasterises pen strokes. The opacity of a pixel depends on its distance to the centre line of the strokes.</summary>
internal static class PenRaster
{
    private static readonly PenTrace Trace = new();
    private static float[] _distances = [];

    /// <summary>Draws strokes in white.</summary>
    /// <param name="toPixels">The transformation from units of the font size to pixels of the target, with y pointing down.</param>
    /// <param name="pen">The width and height of the regular pen, in pixels.</param>
    /// <param name="outline">The width of the outline, in pixels.</param>
    public static void Paint(PenStroke[] strokes, Matrix3x2 toPixels, Vector2 pen, float outline, in PixelArea target)
    {
        var size = target.Width * target.Height;
        if (_distances.Length < size)
        {
            _distances = new float[size];
        }

        for (var i = 0; i < size; i++)
        {
            _distances[i] = 1;
        }

        var flatness = (pen.Y + (2 * outline)) / (pen.X + (2 * outline));
        foreach (var stroke in strokes)
        {
            stroke.Trace(Trace, toPixels.M11);
            var before = PlaceOf(Trace[0], toPixels, pen.X, outline);
            for (var i = 1; i < Trace.Count; i++)
            {
                var place = PlaceOf(Trace[i], toPixels, pen.X, outline);
                Approach(before, place, flatness, target);
                before = place;
            }
        }

        Whiten(target);
    }

    private static void Whiten(in PixelArea target)
    {
        for (var y = 0; y < target.Height; y++)
        {
            var at = target.Start + (y * target.Stride);
            for (var x = 0; x < target.Width; x++, at += 4)
            {
                var coverage = Math.Clamp(0.5f - _distances[(y * target.Width) + x], 0, 1);
                var white = (byte)((coverage * 255) + 0.5f);
                target.Pixels[at] = target.Pixels[at + 1] = target.Pixels[at + 2] = target.Pixels[at + 3] = white;
            }
        }
    }

    /// <summary>Returns a point in pixels, with the radius of the pen as its z value.</summary>
    private static Vector3 PlaceOf(Vector3 point, Matrix3x2 toPixels, float pen, float outline) =>
        new(Vector2.Transform(new Vector2(point.X, point.Y), toPixels), (pen * point.Z / 2) + outline);

    /// <summary>Updates the distances of all pixels near a short straight stroke.</summary>
    private static void Approach(Vector3 from, Vector3 to, float flatness, in PixelArea target)
    {
        var reach = Math.Max(from.Z, to.Z) + 1;
        var left = Math.Max(0, (int)(Math.Min(from.X, to.X) - reach));
        var right = Math.Min(target.Width - 1, (int)(Math.Max(from.X, to.X) + reach));
        var top = Math.Max(0, (int)(Math.Min(from.Y, to.Y) - reach));
        var bottom = Math.Min(target.Height - 1, (int)(Math.Max(from.Y, to.Y) + reach));
        var (wayX, wayY, growth) = (to.X - from.X, (to.Y - from.Y) / flatness, to.Z - from.Z);
        var perLength = 1 / Math.Max((wayX * wayX) + (wayY * wayY), 1e-6f);
        for (var y = top; y <= bottom; y++)
        {
            var row = y * target.Width;
            var offsetY = (y + 0.5f - from.Y) / flatness;
            for (var x = left; x <= right; x++)
            {
                if (_distances[row + x] <= -0.5f)
                {
                    continue;
                }

                var offsetX = x + 0.5f - from.X;
                var along = Math.Clamp(((offsetX * wayX) + (offsetY * wayY)) * perLength, 0, 1);
                var (awayX, awayY) = (offsetX - (along * wayX), offsetY - (along * wayY));
                var distance = MathF.Sqrt((awayX * awayX) + (awayY * awayY)) - from.Z - (along * growth);
                _distances[row + x] = Math.Min(_distances[row + x], distance);
            }
        }
    }
}
