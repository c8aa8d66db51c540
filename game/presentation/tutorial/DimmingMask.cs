using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A dark veil with holes that have round corners.</summary>
internal sealed class DimmingMask
{
    /// <summary>Canvas units for each pixel: a veil needs no fine ones, and is ready four times as fast.</summary>
    private const int Coarseness = 2;
    private const int Roundness = 12 / Coarseness;
    private readonly Color _color;
    private readonly Texture _texture;

    /// <param name="alpha">How dark it is outside the holes, from 0 to 1.</param>
    public DimmingMask(Vector2 size, float alpha)
    {
        _color = Color.Black.WithAlpha(alpha);
        _texture = new Texture((int)size.X / Coarseness, (int)size.Y / Coarseness) { Name = "dimming" };
        _texture.Fill(_color);
        Sprite = new Sprite(_texture);
    }

    public Sprite Sprite { get; }

    /// <summary>Cuts a hole, counted in canvas units from the lower left corner.</summary>
    public void Cut(Rect hole)
    {
        var (left, right) = ((int)hole.X / Coarseness, ((int)hole.Right / Coarseness) - 1);
        var (bottom, top) = ((int)hole.Y / Coarseness, ((int)hole.Top / Coarseness) - 1);
        _texture.Fill(left, bottom, right - left + 1, top - bottom + 1, Color.Clear);
        var radius = Math.Min(Roundness, Math.Min(right - left, top - bottom) / 2);
        for (var x = 0; x < radius; x++)
        {
            for (var y = 0; y < radius; y++)
            {
                var outside = Vector2.Distance(new Vector2(x, y), new Vector2(radius - 0.5f)) - radius + 0.5f;
                var color = _color.WithAlpha(_color.A * Math.Clamp(outside, 0, 1));
                Darken(left + x, bottom + y, color);
                Darken(left + x, top - y, color);
                Darken(right - x, bottom + y, color);
                Darken(right - x, top - y, color);
            }
        }

        _texture.Upload();
    }

    private void Darken(int x, int y, Color color)
    {
        if (color.A > 0 && x >= 0 && y >= 0 && x < _texture.Width && y < _texture.Height)
        {
            _texture.SetPixel(x, y, color);
        }
    }
}
