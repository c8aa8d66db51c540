using System.Numerics;

namespace Nexo;

/// <summary>Shows rich text in the world, at the object's place and sorted like a sprite.</summary>
public sealed class WorldLabel : Renderer
{
    private static readonly Matrix3x2 ToWorldUnits = Matrix3x2.CreateScale(0.01f);

    /// <summary>The text and its style. As in the interface, sizes are design pixels, 100 to a world unit.</summary>
    public TextBlock Block { get; } = new();

    public string Text
    {
        get => Block.Text;
        set => Block.Text = value;
    }

    /// <summary>The size in design pixels, around the object's place, within which the text is aligned, wrapped and fitted.</summary>
    public Vector2 Area { get; set; }

    public override void Draw(DrawList list) =>
        Block.Draw(list, new Rect(-Area.X / 2, -Area.Y / 2, Area.X, Area.Y), ToWorldUnits * Object.World, Color.White);
}
