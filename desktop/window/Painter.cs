using System.Numerics;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Paints a draw list into the window, with one draw call for each batch of consecutive quads that share texture, material and clip.
/// </summary>
internal sealed unsafe class Painter
{
    private const int VerticesPerQuad = 4;
    private const int IndicesPerQuad = 6;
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

    public void Paint(DrawList drawList, in Viewport viewport)
    {
        var background = drawList.Background;
        _textures.BeginFrame();
        SDL_SetRenderClipRect(_renderer, null);
        SDL_SetRenderDrawColorFloat(_renderer, background.R, background.G, background.B, 1);
        SDL_RenderClear(_renderer);

        EnsureCapacity(drawList.Quads.Length);
        var nextQuadIndex = 0;
        while (nextQuadIndex < drawList.Quads.Length)
        {
            nextQuadIndex = PaintBatch(drawList, nextQuadIndex, viewport);
        }

        SDL_RenderPresent(_renderer);
    }

    /// <summary>
    /// Paints a batch of quads in one draw call, starting at the given index. Returns the index at which the next batch starts.
    /// </summary>
    private int PaintBatch(DrawList drawList, int firstIndex, in Viewport viewport)
    {
        var quads = drawList.Quads;
        ref readonly var firstQuad = ref quads[firstIndex];
        var endIndex = firstIndex;
        while (endIndex < quads.Length && IsInSameBatch(quads[endIndex], firstQuad))
        {
            ref readonly var quad = ref quads[endIndex];
            var vertices = _vertices.AsSpan(endIndex * VerticesPerQuad, VerticesPerQuad);
            WriteVertices(quad, ToVertexColor(quad.Tint), viewport, vertices);
            endIndex++;
        }

        SetClip(drawList, firstQuad.ClipIndex, viewport);
        var texture = _textures.Get(firstQuad.Texture, firstQuad.Material);
        var quadCount = endIndex - firstIndex;
        fixed (SDL_Vertex* firstVertex = &_vertices[firstIndex * VerticesPerQuad])
        fixed (int* indices = _indices)
        {
            SDL_RenderGeometry(_renderer, texture, firstVertex, quadCount * VerticesPerQuad, indices, quadCount * IndicesPerQuad);
        }

        return endIndex;
    }

    private static bool IsInSameBatch(in Quad a, in Quad b) => a.ClipIndex == b.ClipIndex && a.Material == b.Material && a.Texture == b.Texture;

    private void SetClip(DrawList drawList, int clipIndex, in Viewport viewport)
    {
        // Clip 0 is the whole window, which may have grown since the list was made.
        if (clipIndex == 0)
        {
            SDL_SetRenderClipRect(_renderer, null);
            return;
        }

        var clipArea = drawList.Clips[clipIndex];
        var upperLeft = viewport.ToPixels(new Vector2(clipArea.X, clipArea.Top));
        var lowerRight = viewport.ToPixels(new Vector2(clipArea.Right, clipArea.Y));
        var left = (int)MathF.Round(upperLeft.X);
        var top = (int)MathF.Round(upperLeft.Y);
        var right = (int)MathF.Round(lowerRight.X);
        var bottom = (int)MathF.Round(lowerRight.Y);
        var pixelArea = new SDL_Rect { x = left, y = top, w = right - left, h = bottom - top };
        SDL_SetRenderClipRect(_renderer, &pixelArea);
    }

    private SDL_FColor ToVertexColor(in Color tint)
    {
        var factor = _usesStraightAlpha ? 1 : tint.A;
        return new SDL_FColor { r = tint.R * factor, g = tint.G * factor, b = tint.B * factor, a = tint.A };
    }

    private static void WriteVertices(in Quad quad, SDL_FColor color, in Viewport viewport, Span<SDL_Vertex> vertices)
    {
        // Textures are stored from top to bottom, so the lower corners of the quad show the larger texture coordinates.
        var source = quad.Source;
        vertices[0] = CreateVertex(viewport.ToPixels(quad.LowerLeft), color, source.X, source.Top);
        vertices[1] = CreateVertex(viewport.ToPixels(quad.UpperLeft), color, source.X, source.Y);
        vertices[2] = CreateVertex(viewport.ToPixels(quad.UpperRight), color, source.Right, source.Y);
        vertices[3] = CreateVertex(viewport.ToPixels(quad.LowerRight), color, source.Right, source.Top);
    }

    private static SDL_Vertex CreateVertex(Vector2 pixel, SDL_FColor color, float u, float v) => new()
    {
        position = new SDL_FPoint { x = pixel.X, y = pixel.Y },
        color = color,
        tex_coord = new SDL_FPoint { x = u, y = v },
    };

    /// <summary>Enlarges the vertex and index buffers if they are too small for the given number of quads.</summary>
    private void EnsureCapacity(int quadCount)
    {
        const int MinCapacity = 256;
        if (_vertices.Length >= quadCount * VerticesPerQuad)
        {
            return;
        }

        var capacity = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(quadCount, MinCapacity));
        _vertices = new SDL_Vertex[capacity * VerticesPerQuad];
        _indices = new int[capacity * IndicesPerQuad];

        // Each quad consists of two triangles.
        ReadOnlySpan<int> triangleCorners = [0, 1, 2, 0, 2, 3];
        for (var i = 0; i < _indices.Length; i++)
        {
            var quadIndex = i / IndicesPerQuad;
            _indices[i] = (quadIndex * VerticesPerQuad) + triangleCorners[i % IndicesPerQuad];
        }
    }
}
