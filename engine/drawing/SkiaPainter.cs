using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nexo;

/// <summary>Paints a drawing list into a texture, without a window or a graphics card.</summary>
public static class SkiaPainter
{
    private static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    /// <summary>Stretches what the list shows over the whole target.</summary>
    public static void Paint(DrawList list, Texture target)
    {
        using var pinned = new PinnedGCHandle<byte[]>(target.Pixels);
        using var surface = SKSurface.Create(InfoOf(target), AddressOf(pinned));
        var visible = list.Clips[0];
        var canvas = surface.Canvas;
        canvas.Clear(ToSkia(list.Background));
        canvas.Scale(target.Width / visible.Width, -target.Height / visible.Height);
        canvas.Translate(-visible.X, -visible.Top);
        PaintQuads(list, canvas, target.Width / visible.Width);
        canvas.Flush();
        target.Upload();
    }

    internal static SKImageInfo InfoOf(Texture texture) => new(texture.Width, texture.Height, SKColorType.Rgba8888, SKAlphaType.Premul);

    internal static unsafe nint AddressOf(PinnedGCHandle<byte[]> pinned) => (nint)pinned.GetAddressOfArrayData();

    /// <summary>Neighbours with the same texture, clip and material are painted in one go.</summary>
    private static void PaintQuads(DrawList list, SKCanvas canvas, float pixelScale)
    {
        var quads = list.Quads;
        for (var first = 0; first < quads.Length;)
        {
            var texture = quads[first].TextureFor(pixelScale);
            var end = first + 1;
            while (end < quads.Length && quads[end].Clip == quads[first].Clip && quads[end].Material == quads[first].Material
                && quads[end].TextureFor(pixelScale) == texture)
            {
                end++;
            }

            canvas.Save();
            canvas.ClipRect(ToSkia(list.Clips[quads[first].Clip]));
            PaintBatch(quads[first..end], texture, canvas);
            canvas.Restore();
            first = end;
        }
    }

    private static void PaintBatch(ReadOnlySpan<Quad> quads, Texture texture, SKCanvas canvas)
    {
        using var pinned = new PinnedGCHandle<byte[]>(texture.Pixels);
        using var image = SKImage.FromPixels(InfoOf(texture), AddressOf(pinned));
        using var plain = image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Smooth);
        using var shader = quads[0].Material == Material.Greyscale ? Grey(plain) : null;
        using var paint = new SKPaint { Shader = shader ?? plain };
        using var vertices = VerticesOf(quads, texture);
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }

    private static SKVertices VerticesOf(ReadOnlySpan<Quad> quads, Texture texture)
    {
        var places = new SKPoint[quads.Length * 6];
        var sources = new SKPoint[quads.Length * 6];
        var tints = new SKColor[quads.Length * 6];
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
            tints.AsSpan(i * 6, 6).Fill(ToSkia(quad.Tint));
        }

        return SKVertices.CreateCopy(SKVertexMode.Triangles, places, sources, tints);
    }

    private static SKShader Grey(SKShader shader)
    {
        var (r, g, b) = (Color.GreyWeights.X, Color.GreyWeights.Y, Color.GreyWeights.Z);
        using var filter = SKColorFilter.CreateColorMatrix([r, g, b, 0, 0, r, g, b, 0, 0, r, g, b, 0, 0, 0, 0, 0, 1, 0]);
        return shader.WithColorFilter(filter);
    }

    private static SKRect ToSkia(Rect area) => new(area.X, area.Y, area.Right, area.Top);

    private static SKColor ToSkia(Color color) => new(ToByte(color.R), ToByte(color.G), ToByte(color.B), ToByte(color.A));

    private static byte ToByte(float part) => (byte)((Math.Clamp(part, 0, 1) * 255) + 0.5f);
}
