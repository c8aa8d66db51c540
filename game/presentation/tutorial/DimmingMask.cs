using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A dark overlay with holes that have rounded corners and soft edges.</summary>
internal sealed class DimmingMask
{
    /// <summary>
    /// The width and height of a pixel of the overlay's texture, in canvas units. A low resolution is sufficient, and the texture is
    /// created and released faster.
    /// </summary>
    private const int UnitsPerPixel = 4;

    /// <summary>The width of the soft edge around a hole, in pixels of the overlay's texture.</summary>
    private const float EdgeWidth = 2.5f;
    private readonly Color _color;
    private readonly Vector2 _origin;
    private readonly Texture _texture;

    /// <param name="area">The area that the mask covers, in canvas units.</param>
    /// <param name="alpha">The opacity outside the holes, from 0 to 1.</param>
    public DimmingMask(Rect area, float alpha)
    {
        _color = Color.Black.WithAlpha(alpha);
        _origin = new Vector2(area.X, area.Y);

        var width = (int)MathF.Ceiling(area.Width / UnitsPerPixel);
        var height = (int)MathF.Ceiling(area.Height / UnitsPerPixel);
        _texture = new Texture(width, height) { Name = "dimming" };
        _texture.Fill(_color);
        Sprite = new Sprite(_texture);
    }

    public Sprite Sprite { get; }

    /// <summary>Cuts a hole in the dark overlay.</summary>
    /// <param name="hole">The position and size of the hole, in canvas units.</param>
    /// <param name="cornerRadius">The radius of the corners, in canvas units. A large radius makes the hole round.</param>
    public void CutHole(Rect hole, float cornerRadius)
    {
        var center = (hole.Center - _origin) / UnitsPerPixel;
        var halfSize = new Vector2(hole.Width, hole.Height) / 2 / UnitsPerPixel;
        var radius = MathF.Min(cornerRadius / UnitsPerPixel, MathF.Min(halfSize.X, halfSize.Y));

        var lowerLeft = center - halfSize - new Vector2(EdgeWidth);
        var upperRight = center + halfSize + new Vector2(EdgeWidth);
        for (var y = Math.Max(0, (int)lowerLeft.Y); y < Math.Min(_texture.Height, upperRight.Y); y++)
        {
            for (var x = Math.Max(0, (int)lowerLeft.X); x < Math.Min(_texture.Width, upperRight.X); x++)
            {
                var pixelCenter = new Vector2(x + 0.5f, y + 0.5f);

                // The distance to the edge of the rounded rectangle is negative inside the hole.
                var cornerOffset = Vector2.Abs(pixelCenter - center) - halfSize + new Vector2(radius);
                var distanceToHole = Vector2.Max(cornerOffset, Vector2.Zero).Length() - radius;
                var alpha = _color.A * Math.Clamp(distanceToHole / EdgeWidth, 0, 1);

                // Holes may overlap, so a pixel never becomes darker.
                if (alpha < _texture.GetPixel(x, y).A)
                {
                    _texture.SetPixel(x, y, _color.WithAlpha(alpha));
                }
            }
        }

        _texture.Upload();
    }
}
