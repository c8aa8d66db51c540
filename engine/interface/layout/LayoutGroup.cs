using System.Numerics;

namespace Nexo;

/// <summary>Places the rectangles directly below its own, in sibling order; those that are switched off take no room.</summary>
public abstract class LayoutGroup : Component
{
    /// <summary>Room kept free between this rectangle and what it places.</summary>
    public Insets Padding
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Where the whole lies when there is room to spare; see <see cref="Anchor"/>.</summary>
    public Vector2 Alignment
    {
        get;
        set => Change(ref field, value);
    } = Anchor.Center;

    internal Rectangle Rectangle => Object.Rectangle!;

    internal bool Includes(Rectangle child) => !child.IgnoresLayout && child.Object is { ActiveSelf: true, IsAlive: true };

    /// <summary>The length that everything takes along x (0) or y (1), padding included.</summary>
    internal abstract float Measure(int axis);

    /// <summary>Gives each child its length and place along x (0) or y (1).</summary>
    internal abstract void Arrange(int axis);

    internal override void OnAttached()
    {
        Object.GetOrAdd<Rectangle>().Group = this;
        Refresh();
    }

    /// <summary>Lets this group place what is below: of several on one object, the one that was switched on last does.</summary>
    internal override void OnSwitched()
    {
        if (Enabled && IsAlive)
        {
            Rectangle.Group = this;
        }

        Refresh();
    }

    protected void Change<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            if (IsAlive)
            {
                Refresh();
            }
        }
    }

    /// <summary>The next child from an index on that takes part, or none; the index then stands behind it.</summary>
    private protected Rectangle? Next(ref int index)
    {
        var children = Object.Children;
        while (index < children.Count)
        {
            if (children[index++].Rectangle is { } child && Includes(child))
            {
                return child;
            }
        }

        return null;
    }

    private void Refresh()
    {
        Rectangle.Refresh();
        Rectangle.ForgetBelow();
    }
}
