using System.Numerics;

namespace Nexo;

/// <summary>Shows a sprite. Borders of the sprite keep their size while the middle stretches.</summary>
public sealed class Image : Graphic
{
    /// <summary>A plain white sprite for areas of one colour.</summary>
    public static Sprite Plain { get; } = new(new Texture(2, 2, [.. Enumerable.Repeat((byte)255, 16)])) { Name = "plain" };

    /// <summary>Nothing is drawn without one, but the image can still be touched.</summary>
    public Sprite? Sprite
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                ContentChanged();
            }
        }
    }

    public Material Material { get; set; }

    /// <summary>Shows the sprite as large as it fits the rectangle without changing its shape.</summary>
    public bool KeepsAspect { get; set; }

    /// <summary>The visible share from 0 to 1, from the left. A sprite with borders grows to it with its ends intact, a plain one is uncovered.</summary>
    public float FillAmount
    {
        get;
        set => field = Math.Clamp(value, 0, 1);
    } = 1;

    /// <summary>For a veil over the whole view: the share of its colour that lies over the window beside the view as well, from 0 to 1.</summary>
    public float Spill { get; set; }

    /// <summary>Takes the size that the sprite was drawn for.</summary>
    public void SetNativeSize()
    {
        if (Sprite != null)
        {
            Rectangle.Size = Sprite.Size;
        }
    }

    internal override float Measure(int axis) => Sprite?.Size[axis] ?? 0;

    internal override void Draw(DrawList list, in Matrix3x2 world, Color tint)
    {
        if (Sprite == null || FillAmount <= 0)
        {
            return;
        }

        if (Spill > 0)
        {
            var color = tint * Color;
            list.AddBeside(color.WithAlpha(color.A * Spill));
        }

        var area = KeepsAspect ? Inscribe(Rectangle.Area, Sprite.Size) : Rectangle.Area;
        if (FillAmount < 1)
        {
            list.AddBar(Sprite, area, FillAmount, 1, world, tint * Color, Material);
        }
        else
        {
            list.Add(Sprite, area, 1, world, tint * Color, Material);
        }
    }

    private static Rect Inscribe(Rect area, Vector2 size)
    {
        var scale = MathF.Min(area.Width / size.X, area.Height / size.Y);
        var (width, height) = (size.X * scale, size.Y * scale);
        return new Rect(area.Center.X - (width / 2), area.Center.Y - (height / 2), width, height);
    }
}
