using System.Numerics;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Paints a draw list into the window, with one draw call for each batch of consecutive quads that share texture, material and clip.</summary>
internal sealed unsafe class Painter
{
    private readonly SDL_Renderer* _renderer;
    private readonly TextureCache _textures;

    // SDL's software renderer cannot blend colours with premultiplied alpha.
    private readonly bool _usesStraightAlpha;
    private SDL_Vertex[] _vertices = [];
    private int[] _indices = [];

    public Painter(SDL_Renderer* renderer)
    {
        _renderer = renderer;
        _usesStraightAlpha = SDL_GetRendererName(renderer) == "software";
        _textures = new TextureCache(renderer, _usesStraightAlpha);
    }

    public void Paint(DrawList list, in ViewFit fit)
    {
        var background = list.Background;
        _textures.BeginFrame();
        SDL_SetRenderClipRect(_renderer, null);
        SDL_SetRenderDrawColorFloat(_renderer, background.R, background.G, background.B, 1);
        SDL_RenderClear(_renderer);

        EnsureCapacity(list.Quads.Length);
        var next = 0;
        while (next < list.Quads.Length)
        {
            next = PaintBatch(list, next, fit);
        }

        SDL_RenderPresent(_renderer);
    }

    /// <summary>Paints the batch of matching quads that starts at the given index.</summary>
    /// <returns>The index at which the next batch starts.</returns>
    private int PaintBatch(DrawList list, int first, in ViewFit fit)
    {
        var quads = list.Quads;
        ref readonly var firstQuad = ref quads[first];
        var end = first;
        while (end < quads.Length && IsInSameBatch(quads[end], firstQuad))
        {
            WriteVertices(quads[end], ToVertexColor(quads[end].Tint), fit, _vertices.AsSpan(end * 4, 4));
            end++;
        }

        SetClip(list, firstQuad.Clip, fit);
        var texture = _textures.Get(firstQuad.Texture, firstQuad.Material);
        var count = end - first;
        fixed (SDL_Vertex* vertices = &_vertices[first * 4])
        fixed (int* indices = _indices)
        {
            SDL_RenderGeometry(_renderer, texture, vertices, count * 4, indices, count * 6);
        }

        return end;
    }

    private static bool IsInSameBatch(in Quad a, in Quad b) => a.Clip == b.Clip && a.Material == b.Material && a.Texture == b.Texture;

    private void SetClip(DrawList list, int clip, in ViewFit fit)
    {
        // Clip 0 is the whole window, which may have grown since the list was made.
        if (clip == 0)
        {
            SDL_SetRenderClipRect(_renderer, null);
            return;
        }

        var area = list.Clips[clip];
        var upperLeft = fit.ToPixels(new Vector2(area.X, area.Top));
        var lowerRight = fit.ToPixels(new Vector2(area.Right, area.Y));
        var left = (int)MathF.Round(upperLeft.X);
        var top = (int)MathF.Round(upperLeft.Y);
        var right = (int)MathF.Round(lowerRight.X);
        var bottom = (int)MathF.Round(lowerRight.Y);
        var pixels = new SDL_Rect { x = left, y = top, w = right - left, h = bottom - top };
        SDL_SetRenderClipRect(_renderer, &pixels);
    }

    private SDL_FColor ToVertexColor(in Color tint)
    {
        var factor = _usesStraightAlpha ? 1 : tint.A;
        return new SDL_FColor { r = tint.R * factor, g = tint.G * factor, b = tint.B * factor, a = tint.A };
    }

    private static void WriteVertices(in Quad quad, SDL_FColor color, in ViewFit fit, Span<SDL_Vertex> vertices)
    {
        var source = quad.Source;
        vertices[0] = CreateVertex(fit.ToPixels(quad.LowerLeft), color, source.X, source.Top);
        vertices[1] = CreateVertex(fit.ToPixels(quad.UpperLeft), color, source.X, source.Y);
        vertices[2] = CreateVertex(fit.ToPixels(quad.UpperRight), color, source.Right, source.Y);
        vertices[3] = CreateVertex(fit.ToPixels(quad.LowerRight), color, source.Right, source.Top);
    }

    private static SDL_Vertex CreateVertex(Vector2 pixel, SDL_FColor color, float u, float v) => new()
    {
        position = new SDL_FPoint { x = pixel.X, y = pixel.Y },
        color = color,
        tex_coord = new SDL_FPoint { x = u, y = v },
    };

    private void EnsureCapacity(int quads)
    {
        if (_vertices.Length >= quads * 4)
        {
            return;
        }

        var capacity = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(quads, 256));
        _vertices = new SDL_Vertex[capacity * 4];
        _indices = new int[capacity * 6];

        // Each quad consists of two triangles.
        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        for (var i = 0; i < _indices.Length; i++)
        {
            var quad = i / 6;
            _indices[i] = (quad * 4) + corners[i % 6];
        }
    }
}
