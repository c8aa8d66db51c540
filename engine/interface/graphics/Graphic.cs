using System.Numerics;

namespace Nexo;

/// <summary>A UI element that draws something within its rectangle.</summary>
public abstract class Graphic : Component
{
    /// <summary>The colour that the graphic is multiplied by, including its opacity.</summary>
    public virtual Color Color { get; set; } = Color.White;

    /// <summary>Whether touches hit this graphic instead of the elements below it.</summary>
    public bool IsTouchable { get; set; }

    public UiTransform UiTransform => Object.UiTransform!;

    internal override void OnAttached()
    {
        Object.GetOrAdd<UiTransform>().Graphic = this;
        OnContentChanged();
    }

    /// <summary>Makes an object touchable. An invisible image is added if the object has no graphic.</summary>
    internal static void MakeTouchable(SceneObject target)
    {
        if (target.UiTransform?.Graphic == null)
        {
            target.Add<Image>();
        }

        target.UiTransform!.Graphic!.IsTouchable = true;
    }

    /// <summary>Returns the preferred width (<see cref="Axis.X"/>) or height (<see cref="Axis.Y"/>).</summary>
    internal abstract float Measure(int axis);

    /// <summary>Adds the graphic to a draw list.</summary>
    /// <param name="toWorld">The transformation from the units of the rectangle to world units.</param>
    internal abstract void Draw(DrawList list, in Matrix3x2 toWorld, Color tint);

    protected override void OnEnabled() => Scene.MarkChanged();

    protected override void OnDisabled() => Scene.MarkChanged();

    protected void OnContentChanged()
    {
        if (IsAlive)
        {
            UiTransform.OnContentChanged();
        }
    }
}
