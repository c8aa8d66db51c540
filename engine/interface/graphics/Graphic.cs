using System.Numerics;

namespace Nexo;

/// <summary>Something that is drawn within its rectangle, by the canvas above it.</summary>
public abstract class Graphic : Component
{
    /// <summary>Colours what is drawn; its alpha fades it.</summary>
    public virtual Color Color { get; set; } = Color.White;

    /// <summary>Whether fingers touch this graphic or what lies below it.</summary>
    public bool IsTouchable { get; set; }

    public Rectangle Rectangle => Object.Rectangle!;

    internal override void OnAttached()
    {
        Object.GetOrAdd<Rectangle>().Graphic = this;
        ContentChanged();
    }

    /// <summary>Lets an object be touched, through its graphic or an unseen one.</summary>
    internal static void MakeTouchable(SceneObject target)
    {
        if (target.Rectangle?.Graphic == null)
        {
            target.Add<Image>();
        }

        target.Rectangle!.Graphic!.IsTouchable = true;
    }

    /// <summary>The length that the graphic would like to have along x (0) or y (1).</summary>
    internal abstract float Measure(int axis);

    /// <summary>Draws into the rectangle, in the units of <paramref name="world"/>.</summary>
    internal abstract void Draw(DrawList list, in Matrix3x2 world, Color tint);

    protected override void OnEnabled() => Scene.Changed();

    protected override void OnDisabled() => Scene.Changed();

    protected void ContentChanged()
    {
        if (IsAlive)
        {
            Rectangle.ContentChanged();
        }
    }
}
