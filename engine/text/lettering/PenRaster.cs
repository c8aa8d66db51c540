using System.Numerics;

namespace Nexo;

/// <summary>Rasterises pen strokes. The opacity of a pixel depends on its distance to the centre line of the strokes.</summary>
internal static class PenRaster
{
    private static readonly PenTrace ReusedTrace = new();

    /// <summary>The distance of each pixel from the edge of the nearest stroke, in pixels. Negative inside the stroke.</summary>
    private static float[] _distances = [];

    /// <summary>Draws pen strokes in white.</summary>
    /// <param name="toPixels">The transformation from units of the font size to pixels of the target, with y pointing down.</param>
    /// <param name="penSize">The width and height of the regular pen, in pixels.</param>
    /// <param name="outlineWidth">The width of the outline around the strokes, in pixels, or 0 for none.</param>
    public static void Paint(PenStroke[] strokes, Matrix3x2 toPixels, Vector2 penSize, float outlineWidth, in PixelArea target)
    {
        var pixelCount = target.Width * target.Height;
        if (_distances.Length < pixelCount)
        {
            _distances = new float[pixelCount];
        }

        // Pixels that are one pixel away from the strokes are transparent.
        Array.Fill(_distances, 1, 0, pixelCount);

        var relativePenHeight = (penSize.Y + (2 * outlineWidth)) / (penSize.X + (2 * outlineWidth));
        foreach (var stroke in strokes)
        {
            stroke.Trace(ReusedTrace, toPixels.M11);
            var previous = GetStrokePoint(ReusedTrace[0], toPixels, penSize.X, outlineWidth);
            for (var i = 1; i < ReusedTrace.Count; i++)
            {
                var next = GetStrokePoint(ReusedTrace[i], toPixels, penSize.X, outlineWidth);
                UpdateDistances(previous, next, relativePenHeight, target);
                previous = next;
            }
        }

        WritePixels(target);
    }

    /// <summary>Writes white pixels with anti-aliased edges, based on the distance of each pixel from the strokes.</summary>
    private static void WritePixels(in PixelArea target)
    {
        for (var y = 0; y < target.Height; y++)
        {
            var index = target.Start + (y * target.Stride);
            for (var x = 0; x < target.Width; x++)
            {
                // A pixel on the edge of a stroke is half covered.
                var coverage = Math.Clamp(0.5f - _distances[(y * target.Width) + x], 0, 1);
                var value = (byte)((coverage * 255) + 0.5f);
                target.Pixels.AsSpan(index, Texture.BytesPerPixel).Fill(value);
                index += Texture.BytesPerPixel;
            }
        }
    }

    /// <summary>Returns a point in pixels, with the radius of the pen as its z value.</summary>
    private static Vector3 GetStrokePoint(Vector3 point, Matrix3x2 toPixels, float pen, float outline) =>
        new(Vector2.Transform(new Vector2(point.X, point.Y), toPixels), (pen * point.Z / 2) + outline);

    /// <summary>Updates the distances of all pixels near a short straight stroke.</summary>
    /// <param name="from">The start of the stroke in pixels, with the radius of the pen as the z value.</param>
    /// <param name="to">The end of the stroke, in the same form.</param>
    /// <param name="relativePenHeight">The height of the pen relative to its width.</param>
    private static void UpdateDistances(Vector3 from, Vector3 to, float relativePenHeight, in PixelArea target)
    {
        var margin = Math.Max(from.Z, to.Z) + 1;
        var left = Math.Max(0, (int)(Math.Min(from.X, to.X) - margin));
        var right = Math.Min(target.Width - 1, (int)(Math.Max(from.X, to.X) + margin));
        var top = Math.Max(0, (int)(Math.Min(from.Y, to.Y) - margin));
        var bottom = Math.Min(target.Height - 1, (int)(Math.Max(from.Y, to.Y) + margin));

        // Vertical distances are divided by the relative height of the pen, so that the pen can be treated as a circle.
        var strokeX = to.X - from.X;
        var strokeY = (to.Y - from.Y) / relativePenHeight;
        var radiusGrowth = to.Z - from.Z;
        var inverseSquaredLength = 1 / Math.Max((strokeX * strokeX) + (strokeY * strokeY), 1e-6f);
        for (var y = top; y <= bottom; y++)
        {
            var row = y * target.Width;
            var offsetY = (y + 0.5f - from.Y) / relativePenHeight;
            for (var x = left; x <= right; x++)
            {
                // A pixel whose centre is at least half a pixel inside a stroke is completely covered.
                var isCovered = _distances[row + x] <= -0.5f;
                if (isCovered)
                {
                    continue;
                }

                // The nearest point of the stroke, from 0 at its start to 1 at its end.
                var offsetX = x + 0.5f - from.X;
                var nearest = Math.Clamp(((offsetX * strokeX) + (offsetY * strokeY)) * inverseSquaredLength, 0, 1);

                var distanceX = offsetX - (nearest * strokeX);
                var distanceY = offsetY - (nearest * strokeY);
                var distance = MathF.Sqrt((distanceX * distanceX) + (distanceY * distanceY)) - from.Z - (nearest * radiusGrowth);
                _distances[row + x] = Math.Min(_distances[row + x], distance);
            }
        }
    }
}
