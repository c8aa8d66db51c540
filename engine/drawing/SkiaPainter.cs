using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>Draws a draw list into a texture on the CPU, without a window.</summary>
public static class SkiaPainter
{
    private const int BandHeight = 64;
    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    /// <summary>Draws a list into a texture and scales the content to the size of the texture.</summary>
    public static void Paint(DrawList list, Texture target)
    {
        using var pinned = new PinnedGCHandle<byte[]>(target.Pixels);
        var pixels = AddressOf(pinned);
        var batches = BatchesOf(list);
        try
        {
            Parallel.For(0, (target.Height + BandHeight - 1) / BandHeight, band => PaintBand(list, batches, target, pixels, band));
        }
        finally
        {
            batches.ForEach(static b => b.Dispose());
        }

        target.Upload();
    }

    internal static SKImageInfo InfoOf(Texture texture) => new(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Premul);

    internal static unsafe nint AddressOf(PinnedGCHandle<byte[]> pinned) => (nint)pinned.GetAddressOfArrayData();

    /// <summary>Draws one horizontal band of the texture. Bands are drawn in parallel.</summary>
    private static void PaintBand(DrawList list, List<Batch> batches, Texture target, nint pixels, int band)
    {
        using var surface = SKSurface.Create(InfoOf(target), pixels);
        var canvas = surface.Canvas;
        canvas.ClipRect(new SKRect(0, band * BandHeight, target.Width, (band + 1) * BandHeight));
        canvas.Clear(ToSkia(list.Background));

        var visible = list.Clips[0];
        canvas.Scale(target.Width / visible.Width, -target.Height / visible.Height);
        canvas.Translate(-visible.X, -visible.Top);
        foreach (var batch in batches)
        {
            batch.Paint(canvas);
        }
    }

    /// <summary>Combines consecutive quads with the same texture, tint, clip rectangle and material.</summary>
    private static List<Batch> BatchesOf(DrawList list)
    {
        var batches = new List<Batch>();
        var quads = list.Quads;
        for (var first = 0; first < quads.Length;)
        {
            ref readonly var quad = ref quads[first];
            var end = first + 1;
            while (end < quads.Length && quads[end].Clip == quad.Clip && quads[end].Material == quad.Material && quads[end].Tint == quad.Tint
                && quads[end].Texture == quad.Texture)
            {
                end++;
            }

            batches.Add(new Batch(quads[first..end], quad.Texture, list.Clips[quad.Clip]));
            first = end;
        }

        return batches;
    }

    private static SKRect ToSkia(Rect area) => new(area.X, area.Y, area.Right, area.Top);

    private static SKColor ToSkia(Color color) => new(ToByte(color.R), ToByte(color.G), ToByte(color.B), ToByte(color.A));

    private static byte ToByte(float part) => (byte)((Math.Clamp(part, 0, 1) * 255) + 0.5f);

    private sealed class Batch : IDisposable
    {
        private readonly SKRect _clip;
        private readonly SKVertices _vertices;
        private readonly SKPaint _paint;
        private PinnedGCHandle<byte[]> _pixels;

        public Batch(ReadOnlySpan<Quad> quads, Texture texture, Rect clip)
        {
            _clip = ToSkia(clip);
            _pixels = new PinnedGCHandle<byte[]>(texture.Pixels);
            using var image = SKImage.FromPixels(InfoOf(texture), AddressOf(_pixels));
            using var shader = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Smooth);
            using var filter = FilterOf(quads[0]);
            _paint = new SKPaint { Shader = shader, ColorFilter = filter };
            _vertices = VerticesOf(quads, texture);
        }

        public void Paint(SKCanvas canvas)
        {
            canvas.Save();
            canvas.ClipRect(_clip);
            canvas.DrawVertices(_vertices, SKBlendMode.Modulate, _paint);
            canvas.Restore();
        }

        public void Dispose()
        {
            _vertices.Dispose();
            _paint.Dispose();
            _pixels.Dispose();
        }

        /// <summary>Creates the filter for the material and the tint. The conversion to grey is applied before the tint.</summary>
        private static SKColorFilter? FilterOf(in Quad quad)
        {
            var tint = quad.Tint == Color.White ? null : SKColorFilter.CreateBlendMode(ToSkia(quad.Tint), SKBlendMode.Modulate);
            if (quad.Material == Material.Default)
            {
                return tint;
            }

            var (r, g, b) = (Color.GreyWeights.X, Color.GreyWeights.Y, Color.GreyWeights.Z);
            var grey = SKColorFilter.CreateColorMatrix([r, g, b, 0, 0, r, g, b, 0, 0, r, g, b, 0, 0, 0, 0, 0, 1, 0]);
            return tint == null ? grey : SKColorFilter.CreateCompose(tint, grey);
        }

        private static SKVertices VerticesOf(ReadOnlySpan<Quad> quads, Texture texture)
        {
            var places = new SKPoint[quads.Length * 6];
            var sources = new SKPoint[quads.Length * 6];
            for (var i = 0; i < quads.Length; i++)
            {
                ref readonly var quad = ref quads[i];
                var (left, top) = (quad.Source.X * texture.Width, quad.Source.Y * texture.Height);
                var (right, bottom) = (quad.Source.Right * texture.Width, quad.Source.Top * texture.Height);
                SKPoint lowerLeft = new(quad.LowerLeft.X, quad.LowerLeft.Y), upperRight = new(quad.UpperRight.X, quad.UpperRight.Y);
                new ReadOnlySpan<SKPoint>([lowerLeft, new(quad.UpperLeft.X, quad.UpperLeft.Y), upperRight, lowerLeft, upperRight, new(quad.LowerRight.X, quad.LowerRight.Y)])
                    .CopyTo(places.AsSpan(i * 6));
                new ReadOnlySpan<SKPoint>([new(left, bottom), new(left, top), new(right, top), new(left, bottom), new(right, top), new(right, bottom)])
                    .CopyTo(sources.AsSpan(i * 6));
            }

            return SKVertices.CreateCopy(SKVertexMode.Triangles, places, sources, null);
        }
    }
}
