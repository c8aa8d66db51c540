/*
 * Rasterizes a draw list into the pixel array of a texture with Skia. Paint first turns the quads
 * into batches, then paints horizontal bands of the target in parallel, and at the end reports the
 * new pixels through Upload. The bands share the batches and only read them, while each band has
 * its own surface over the same pixel memory. The arrays of the target and of the source textures
 * are used through raw addresses, so they must stay pinned until the last band has finished.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>Draws a draw list into a texture on the CPU, without a window.</summary>
public static class SkiaPainter
{
    private const int BandHeight = 64;
    private static readonly SKSamplingOptions LinearSampling = new(SKFilterMode.Linear);

    /// <summary>Draws a draw list into a texture. The content is scaled to the size of the texture.</summary>
    public static void Paint(DrawList list, Texture target)
    {
        using var pinnedPixels = new PinnedGCHandle<byte[]>(target.Pixels);
        var address = GetAddress(pinnedPixels);
        // Rounds up so that a partial band is included: a height of 130 gives (130 + 63) / 64 = 3
        // bands, and the last one has only 2 rows.
        var bandCount = (target.Height + BandHeight - 1) / BandHeight;
        var batches = CreateBatches(list);
        try
        {
            Parallel.For(0, bandCount, band => PaintBand(list, batches, target, address, band));
        }
        finally
        {
            // Parallel.For returns only when no band is running any more, so the batches are no
            // longer in use here, even after an exception.
            batches.ForEach(static batch => batch.Dispose());
        }

        target.Upload();
    }

    internal static SKImageInfo GetImageInfo(Texture texture) =>
        new(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Premul);

    internal static unsafe nint GetAddress(PinnedGCHandle<byte[]> pinned) => (nint)pinned.GetAddressOfArrayData();

    /// <summary>Draws one horizontal band of the texture. Bands are drawn in parallel.</summary>
    private static void PaintBand(DrawList list, List<Batch> batches, Texture target, nint pixels, int bandIndex)
    {
        // The surface spans the whole texture, so all bands use the same coordinates. Only the
        // clip below keeps threads out of each other's rows.
        using var surface = SKSurface.Create(GetImageInfo(target), pixels);
        var canvas = surface.Canvas;
        // The clip is in pixels, so it must be set before the canvas is scaled, and before Clear,
        // which would otherwise erase other bands.
        canvas.ClipRect(new SKRect(0, bandIndex * BandHeight, target.Width, (bandIndex + 1) * BandHeight));
        canvas.Clear(ToSkia(list.Background));

        var window = list.Window;
        // Flips the y axis, because rows count downwards. Points are translated first, then
        // scaled: with a window from -10 to 10 and 200 rows, y = 10 becomes row 0 and y = -10
        // becomes row 200.
        canvas.Scale(target.Width / window.Width, -target.Height / window.Height);
        canvas.Translate(-window.X, -window.Top);
        foreach (var batch in batches)
        {
            batch.Paint(canvas);
        }
    }

    /// <summary>Combines consecutive quads with the same texture, tint, clip rectangle and material.</summary>
    private static List<Batch> CreateBatches(DrawList list)
    {
        var batches = new List<Batch>();
        var quads = list.Quads;
        var start = 0;
        while (start < quads.Length)
        {
            ref readonly var firstQuad = ref quads[start];
            var end = start + 1;
            // Only neighbours are merged, which preserves the drawing order of overlapping quads.
            // Textures A, A, B, A give three batches.
            while (end < quads.Length && CanCombine(firstQuad, quads[end]))
            {
                end++;
            }

            batches.Add(new Batch(quads[start..end], firstQuad.Texture, list.Clips[firstQuad.ClipIndex]));
            start = end;
        }

        return batches;
    }

    private static bool CanCombine(in Quad first, in Quad second) =>
        first.Texture == second.Texture
        && first.Tint == second.Tint
        && first.ClipIndex == second.ClipIndex
        && first.Material == second.Material;

    private static SKPoint ToSkia(Vector2 point) => new(point.X, point.Y);

    /// <summary>
    /// Area.Y is passed as Skia's top, although it is the lower edge here, so that top stays the
    /// smaller number. The canvas does the flipping.
    /// </summary>
    private static SKRect ToSkia(Rect area) => new(area.X, area.Y, area.Right, area.Top);

    private static SKColor ToSkia(Color color) => new(ToByte(color.R), ToByte(color.G), ToByte(color.B), ToByte(color.A));

    /// <summary>
    /// Adding 0.5 before the cast rounds to the nearest value: 0.5 becomes 128, and 1 becomes 255.
    /// </summary>
    private static byte ToByte(float component) => (byte)((Math.Clamp(component, 0, 1) * 255) + 0.5f);

    /// <summary>
    /// Owns the Skia objects and the pin for one run of quads. Nothing changes between construction
    /// and Dispose, so several bands can paint it at once.
    /// </summary>
    private sealed class Batch : IDisposable
    {
        private const int VerticesPerQuad = 6;
        private readonly SKRect _clip;
        private readonly SKVertices _vertices;
        private readonly SKPaint _paint;
        /// <summary>
        /// Not readonly, because Dispose would then act on a copy of this struct.
        /// </summary>
        private PinnedGCHandle<byte[]> _pixels;

        public Batch(ReadOnlySpan<Quad> quads, Texture texture, Rect clip)
        {
            _clip = ToSkia(clip);
            _pixels = new PinnedGCHandle<byte[]>(texture.Pixels);
            // The image refers to the pinned pixels without copying them. The paint keeps its own
            // references to the shader and filter, so the local wrappers can be disposed.
            using var image = SKImage.FromPixels(GetImageInfo(texture), GetAddress(_pixels));
            using var shader = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, LinearSampling);
            // The first quad can stand for all, because CanCombine requires equal tints and
            // materials.
            using var filter = CreateColorFilter(quads[0]);
            _paint = new SKPaint { Shader = shader, ColorFilter = filter };
            _vertices = CreateVertices(quads, texture);
        }

        public void Paint(SKCanvas canvas)
        {
            // The batch clip is intersected with the band clip. Restore removes only the former,
            // so it does not limit the next batch.
            canvas.Save();
            canvas.ClipRect(_clip);
            canvas.DrawVertices(_vertices, SKBlendMode.Modulate, _paint);
            canvas.Restore();
        }

        public void Dispose()
        {
            _vertices.Dispose();
            _paint.Dispose();
            // The pin is released last, because the paint's shader refers to the pixels.
            _pixels.Dispose();
        }

        /// <summary>Creates the colour filter for the material and tint of a quad. The material is applied before the tint.</summary>
        private static SKColorFilter? CreateColorFilter(in Quad quad)
        {
            var tintFilter = quad.Tint == Color.White ? null : SKColorFilter.CreateBlendMode(ToSkia(quad.Tint), SKBlendMode.Modulate);
            if (quad.Material == Material.Default)
            {
                return tintFilter;
            }

            var red = Color.GreyWeights.X;
            var green = Color.GreyWeights.Y;
            var blue = Color.GreyWeights.Z;
            // The first three rows give red, green and blue the same weighted sum, and the last
            // row keeps alpha.
            var greyFilter = SKColorFilter.CreateColorMatrix(
            [
                red, green, blue, 0, 0,
                red, green, blue, 0, 0,
                red, green, blue, 0, 0,
                0, 0, 0, 1, 0,
            ]);
            // The second argument is applied first. In the reverse order, the grey conversion
            // would remove the hue of the tint.
            return tintFilter == null ? greyFilter : SKColorFilter.CreateCompose(tintFilter, greyFilter);
        }

        private static SKVertices CreateVertices(ReadOnlySpan<Quad> quads, Texture texture)
        {
            var positions = new SKPoint[quads.Length * VerticesPerQuad];
            var textureCoordinates = new SKPoint[quads.Length * VerticesPerQuad];
            for (var i = 0; i < quads.Length; i++)
            {
                ref readonly var quad = ref quads[i];
                var firstVertex = i * VerticesPerQuad;
                SetTriangles(
                    positions.AsSpan(firstVertex),
                    ToSkia(quad.LowerLeft),
                    ToSkia(quad.UpperLeft),
                    ToSkia(quad.UpperRight),
                    ToSkia(quad.LowerRight));

                // The y axis of textures points down, so Y is the upper edge of the source, and Top is the lower edge.
                var left = quad.Source.X * texture.Width;
                var right = quad.Source.Right * texture.Width;
                var top = quad.Source.Y * texture.Height;
                var bottom = quad.Source.Top * texture.Height;
                // The corners are in the same order as the positions above, because vertices and
                // texture coordinates are paired by index. The coordinates are in texture pixels:
                // 0.25 of a width of 256 is 64.
                SetTriangles(
                    textureCoordinates.AsSpan(firstVertex), new(left, bottom), new(left, top), new(right, top), new(right, bottom));
            }

            return SKVertices.CreateCopy(SKVertexMode.Triangles, positions, textureCoordinates, null);
        }

        /// <summary>Stores the corners of the two triangles that form a quad.</summary>
        private static void SetTriangles(
            Span<SKPoint> triangles, SKPoint lowerLeft, SKPoint upperLeft, SKPoint upperRight, SKPoint lowerRight)
        {
            // Both triangles contain the diagonal from lower left to upper right, so four corners
            // take six entries.
            triangles[0] = lowerLeft;
            triangles[1] = upperLeft;
            triangles[2] = upperRight;
            triangles[3] = lowerLeft;
            triangles[4] = upperRight;
            triangles[5] = lowerRight;
        }
    }
}
