using System.Numerics;

namespace Nexo;

/// <summary>Draws rich text in the world, at the position of its object. Like a sprite, the text has a sorting order.</summary>
public sealed class WorldLabel : Renderer
{
    private static readonly Matrix3x2 ToWorldUnits = Matrix3x2.CreateScale(0.01f);

    /// <summary>The text and its style. Sizes are in design pixels, with 100 pixels per world unit.</summary>
    public TextBlock Block { get; } = new();

    public string Text
    {
        get => Block.Text;
        set => Block.Text = value;
    }

    /// <summary>The size of the area for alignment and wrapping, in design pixels. The area is centred on the object.</summary>
    public Vector2 Area { get; set; }

    public override void Draw(DrawList list) =>
        Block.Draw(list, new Rect(-Area.X / 2, -Area.Y / 2, Area.X, Area.Y), ToWorldUnits * Object.WorldMatrix, Color.White);
}
