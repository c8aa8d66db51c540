using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A dark veil with holes that have round corners and soft edges.</summary>
internal sealed class DimmingMask
{
    /// <summary>Canvas units for each pixel: a veil over a wide window needs no fine ones, and is ready and forgotten sooner.</summary>
    private const int Coarseness = 4;

    /// <summary>Pixels over which the dark begins around a hole.</summary>
    private const float Softness = 2.5f;
    private readonly Color _color;
    private readonly Vector2 _origin;
    private readonly Texture _texture;

    /// <param name="area">What it covers, in canvas units.</param>
    /// <param name="alpha">How dark it is outside the holes, from 0 to 1.</param>
    public DimmingMask(Rect area, float alpha)
    {
        _color = Color.Black.WithAlpha(alpha);
        _origin = new Vector2(area.X, area.Y);
        _texture = new Texture((int)MathF.Ceiling(area.Width / Coarseness), (int)MathF.Ceiling(area.Height / Coarseness)) { Name = "dimming" };
        _texture.Fill(_color);
        Sprite = new Sprite(_texture);
    }

    public Sprite Sprite { get; }

    /// <summary>Cuts a hole, in canvas units like the area.</summary>
    /// <param name="corner">The radius of its corners; a large one makes it round.</param>
    public void Cut(Rect hole, float corner)
    {
        var (middle, half) = ((hole.Center - _origin) / Coarseness, new Vector2(hole.Width, hole.Height) / 2 / Coarseness);
        var radius = MathF.Min(corner / Coarseness, MathF.Min(half.X, half.Y));
        var (from, to) = (middle - half - new Vector2(Softness), middle + half + new Vector2(Softness));
        for (var y = Math.Max(0, (int)from.Y); y < Math.Min(_texture.Height, to.Y); y++)
        {
            for (var x = Math.Max(0, (int)from.X); x < Math.Min(_texture.Width, to.X); x++)
            {
                var beyond = Vector2.Abs(new Vector2(x + 0.5f, y + 0.5f) - middle) - half + new Vector2(radius);
                var outside = Vector2.Max(beyond, Vector2.Zero).Length() - radius;
                var alpha = _color.A * Math.Clamp(outside / Softness, 0, 1);
                if (alpha < _texture.GetPixel(x, y).A)
                {
                    _texture.SetPixel(x, y, _color.WithAlpha(alpha));
                }
            }
        }

        _texture.Upload();
    }
}
