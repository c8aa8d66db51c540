using System.Numerics;

namespace Nexo;

/// <summary>Draws a sprite. The borders of a stretched sprite keep their size.</summary>
public sealed class Image : Graphic
{
    /// <summary>A white sprite for areas with a plain colour.</summary>
    public static Sprite WhiteSprite { get; } = new(new Texture(2, 2, [.. Enumerable.Repeat((byte)255, 16)])) { Name = "plain" };

    /// <summary>The sprite to draw. An image without a sprite is invisible but can still be touched.</summary>
    public Sprite? Sprite
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                OnContentChanged();
            }
        }
    }

    public Material Material { get; set; }

    /// <summary>Whether the sprite keeps its aspect ratio instead of filling the rectangle.</summary>
    public bool KeepsAspectRatio { get; set; }

    /// <summary>The visible fraction of the image from the left, from 0 to 1. The ends of a sprite with borders stay intact.</summary>
    public float FillAmount
    {
        get;
        set => field = Math.Clamp(value, 0, 1);
    } = 1;

    /// <summary>
    /// The opacity from 0 to 1 with which <see cref="Graphic.Color"/> also fills the parts of the window outside the game area.
    /// </summary>
    public float OpacityOutsideScreen { get; set; }

    /// <summary>Sets the size of the rectangle to the size of the sprite.</summary>
    public void SetNativeSize()
    {
        if (Sprite != null)
        {
            UiTransform.Size = Sprite.Size;
        }
    }

    internal override float Measure(int axis) => Sprite?.Size[axis] ?? 0;

    internal override void Draw(DrawList list, in Matrix3x2 toWorld, Color tint)
    {
        if (Sprite == null || FillAmount <= 0)
        {
            return;
        }

        var color = tint * Color;
        if (OpacityOutsideScreen > 0)
        {
            list.FillOutsideView(color.WithAlpha(color.A * OpacityOutsideScreen));
        }

        var area = KeepsAspectRatio ? FitInside(UiTransform.Area, Sprite.Size) : UiTransform.Area;
        if (FillAmount < 1)
        {
            list.AddBar(Sprite, area, FillAmount, pixelSize: 1, toWorld, color, Material);
        }
        else
        {
            list.Add(Sprite, area, pixelSize: 1, toWorld, color, Material);
        }
    }

    /// <summary>
    /// Fits an area with the aspect ratio of <paramref name="size"/> into another area. The result is centred and as large as possible.
    /// </summary>
    private static Rect FitInside(Rect area, Vector2 size)
    {
        var scale = MathF.Min(area.Width / size.X, area.Height / size.Y);
        var width = size.X * scale;
        var height = size.Y * scale;
        return new Rect(area.Center.X - (width / 2), area.Center.Y - (height / 2), width, height);
    }
}
