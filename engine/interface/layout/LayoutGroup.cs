using System.Numerics;

namespace Nexo;

/// <summary>Arranges the children of its object in order. Inactive children take no space.</summary>
public abstract class LayoutGroup : Component
{
    /// <summary>The space between the edges of this element and its children.</summary>
    public Insets Padding
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>The alignment of the children if there is free space; see <see cref="Anchor"/>.</summary>
    public Vector2 Alignment
    {
        get;
        set => SetField(ref field, value);
    } = Anchor.Center;

    internal UiTransform UiTransform => Object.UiTransform!;

    internal bool Includes(UiTransform child) => !child.IgnoresLayout && child.Object is { ActiveSelf: true, IsAlive: true };

    /// <summary>Returns the width (<see cref="Axis.X"/>) or height (<see cref="Axis.Y"/>) of all children, including the padding.</summary>
    internal abstract float Measure(int axis);

    /// <summary>Sets the size and position of all children along one axis.</summary>
    internal abstract void Arrange(int axis);

    internal override void OnAttached()
    {
        Object.GetOrAdd<UiTransform>().Group = this;
        InvalidateLayout();
    }

    /// <summary>Makes this group arrange the children. If an object has several groups, the one that was enabled last is used.</summary>
    internal override void OnEnabledChanged()
    {
        if (Enabled && IsAlive)
        {
            UiTransform.Group = this;
        }

        InvalidateLayout();
    }

    protected void SetField<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            if (IsAlive)
            {
                InvalidateLayout();
            }
        }
    }

    /// <summary>
    /// Returns the first child at or after the index that belongs to the layout, or null if there is none. Moves the index past this child.
    /// </summary>
    private protected UiTransform? FindNextChild(ref int index)
    {
        var children = Object.Children;
        while (index < children.Count)
        {
            var child = children[index].UiTransform;
            index++;
            if (child != null && Includes(child))
            {
                return child;
            }
        }

        return null;
    }

    private void InvalidateLayout()
    {
        UiTransform.InvalidateLayout();
        UiTransform.InvalidateChildren();
    }
}
