using System.Numerics;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Paints a drawing list into the window, with one call for each run of quads that share texture, material and clip.</summary>
internal sealed unsafe class Painter
{
    private readonly SDL_Renderer* _renderer;
    private readonly TextureStore _textures;

    // The painter without a graphics card cannot blend colours that are multiplied by alpha.
    private readonly bool _isStraight;
    private SDL_Vertex[] _vertices = [];
    private int[] _indices = [];

    public Painter(SDL_Renderer* renderer)
    {
        _renderer = renderer;
        _isStraight = SDL_GetRendererName(renderer) == "software";
        _textures = new TextureStore(renderer, _isStraight);
    }

    public void Paint(DrawList list, in ViewFit fit)
    {
        var background = list.Background;
        _textures.BeginFrame();
        SDL_SetRenderClipRect(_renderer, null);
        SDL_SetRenderDrawColorFloat(_renderer, background.R, background.G, background.B, 1);
        SDL_RenderClear(_renderer);

        Reserve(list.Quads.Length);
        for (var first = 0; first < list.Quads.Length;)
        {
            first = PaintRun(list, first, fit);
        }

        SDL_RenderPresent(_renderer);
    }

    /// <summary>Paints the quads from the given one on that go together and answers where the next run begins.</summary>
    private int PaintRun(DrawList list, int first, in ViewFit fit)
    {
        var quads = list.Quads;
        var (clip, material, texture) = (quads[first].Clip, quads[first].Material, quads[first].Texture);
        var end = first;
        do
        {
            Write(quads[end], ColorOf(quads[end].Tint), fit, _vertices.AsSpan(end * 4, 4));
            end++;
        }
        while (end < quads.Length && quads[end].Clip == clip && quads[end].Material == material && quads[end].Texture == texture);

        SetClip(list, clip, fit);
        fixed (SDL_Vertex* vertices = &_vertices[first * 4])
        fixed (int* indices = _indices)
        {
            SDL_RenderGeometry(_renderer, _textures.Get(texture, material), vertices, (end - first) * 4, indices, (end - first) * 6);
        }

        return end;
    }

    private void SetClip(DrawList list, int clip, in ViewFit fit)
    {
        // The first clip is the whole window, which may have grown since the list was made.
        if (clip == 0)
        {
            SDL_SetRenderClipRect(_renderer, null);
            return;
        }

        var area = list.Clips[clip];
        var upperLeft = fit.ToPixels(new Vector2(area.X, area.Top));
        var lowerRight = fit.ToPixels(new Vector2(area.Right, area.Y));
        var (x, y) = ((int)MathF.Round(upperLeft.X), (int)MathF.Round(upperLeft.Y));
        var pixels = new SDL_Rect { x = x, y = y, w = (int)MathF.Round(lowerRight.X) - x, h = (int)MathF.Round(lowerRight.Y) - y };
        SDL_SetRenderClipRect(_renderer, &pixels);
    }

    private SDL_FColor ColorOf(in Color tint)
    {
        var strength = _isStraight ? 1 : tint.A;
        return new SDL_FColor { r = tint.R * strength, g = tint.G * strength, b = tint.B * strength, a = tint.A };
    }

    private static void Write(in Quad quad, SDL_FColor color, in ViewFit fit, Span<SDL_Vertex> vertices)
    {
        var source = quad.Source;
        vertices[0] = Vertex(fit.ToPixels(quad.LowerLeft), color, source.X, source.Top);
        vertices[1] = Vertex(fit.ToPixels(quad.UpperLeft), color, source.X, source.Y);
        vertices[2] = Vertex(fit.ToPixels(quad.UpperRight), color, source.Right, source.Y);
        vertices[3] = Vertex(fit.ToPixels(quad.LowerRight), color, source.Right, source.Top);
    }

    private static SDL_Vertex Vertex(Vector2 pixel, SDL_FColor color, float u, float v) => new()
    {
        position = new SDL_FPoint { x = pixel.X, y = pixel.Y },
        color = color,
        tex_coord = new SDL_FPoint { x = u, y = v },
    };

    private void Reserve(int quads)
    {
        if (_vertices.Length >= quads * 4)
        {
            return;
        }

        var room = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(quads, 256));
        _vertices = new SDL_Vertex[room * 4];
        _indices = new int[room * 6];
        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        for (var i = 0; i < _indices.Length; i++)
        {
            _indices[i] = (i / 6 * 4) + corners[i % 6];
        }
    }
}
