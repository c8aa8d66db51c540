using System.Numerics;

namespace Nexo;

/// <content>Computes positions and sizes from parent to child. Each axis is computed separately and only when it is read.</content>
public sealed partial class Rectangle
{
    private const int HeightAxis = 2;
    private const int Both = 3;
    private Vector2 _anchoredPosition;
    private Vector2 _size;
    private Vector2 _wish;
    private int _knownAxes;
    private int _wishedAxes;
    private bool _isPlaced;

    /// <summary>The enabled layout group that arranges the children, or null.</summary>
    internal LayoutGroup? Group
    {
        get => field is { Enabled: true, IsRemoved: false } ? field : null;
        set;
    }

    internal Graphic? Graphic { get; set; }

    /// <summary>Whether a layout group still has to compute the position of this rectangle.</summary>
    internal bool AwaitsLayout => _knownAxes != Both && GroupAbove != null;

    private Rectangle? Above => IsAlive ? Object.Parent?.Rectangle : null;

    /// <summary>The layout group that arranges this rectangle, or null.</summary>
    private LayoutGroup? GroupAbove
    {
        get
        {
            var group = Above?.Group;
            return group != null && group.Includes(this) ? group : null;
        }
    }

    /// <summary>The point of the parent that the pivot is attached to, from 0 to 1.</summary>
    private Vector2 Hold => AnchorMin + ((AnchorMax - AnchorMin) * Pivot);

    /// <summary>The point that the pivot is attached to, in the units of the parent.</summary>
    private Vector2 Origin
    {
        get
        {
            var parent = Above;
            return parent == null ? Vector2.Zero : (Hold - parent.Pivot) * parent.Size;
        }
    }

    internal override void OnAttached()
    {
        Object.Rectangle = this;
        Object.Moved();
        ForgetBelow();
        Above?.ChildrenChanged();
    }

    /// <summary>Returns the width (axis 0) or height (axis 1).</summary>
    internal float Extent(int axis)
    {
        if ((_knownAxes & (1 << axis)) == 0)
        {
            Resolve(axis);
        }

        return _size[axis];
    }

    /// <summary>
    /// Returns the preferred width (axis 0) or height (axis 1). The height may depend on the width, but never the other way round.
    /// </summary>
    internal float Wish(int axis)
    {
        if ((_wishedAxes & (1 << axis)) == 0)
        {
            // Computing the height may also compute the preferred width.
            var length = ComputeWish(axis);
            _wish = _wish.WithElement(axis, length);
            _wishedAxes |= 1 << axis;
        }

        return _wish[axis];
    }

    /// <summary>
    /// Returns whether the width (axis 0) or height (axis 1) depends on the parent. In a layout group, such a rectangle fills the free
    /// space.
    /// </summary>
    internal bool IsStretched(int axis) => AnchorMin[axis] != AnchorMax[axis];

    /// <summary>Sets the size and position that a layout group has computed. Called by the group.</summary>
    /// <param name="start">The distance from the left or lower edge of the parent.</param>
    internal void Give(int axis, float start, float extent)
    {
        var anchor = Above!.Extent(axis) * Hold[axis];
        _size = _size.WithElement(axis, extent);
        _knownAxes |= 1 << axis;
        _anchoredPosition = _anchoredPosition.WithElement(axis, start + (Pivot[axis] * extent) - anchor);
    }

    /// <summary>Updates the local position of the object if necessary.</summary>
    internal void Settle()
    {
        if (_isPlaced)
        {
            return;
        }

        var origin = Origin;

        // A layout group computes the position together with the size.
        _ = Size;
        _isPlaced = true;
        Object.Settle(origin + _anchoredPosition);
    }

    /// <summary>Adopts a local position that other code has set on the object.</summary>
    internal void TakePlace(Vector2 local) => _anchoredPosition = local - Origin;

    /// <summary>Called when a child was added, removed, moved among its siblings, activated or deactivated.</summary>
    internal void ChildrenChanged()
    {
        if (Group != null)
        {
            ContentChanged();
            ForgetBelow();
        }
    }

    /// <summary>Called when the preferred size of the content may have changed.</summary>
    internal void ContentChanged()
    {
        if (FitsWidth || FitsHeight)
        {
            Refresh();
        }
    }

    /// <summary>Discards the computed values of this rectangle and of all rectangles that depend on it.</summary>
    internal void Refresh()
    {
        var top = this;
        _wishedAxes = 0;
        while (top.GroupAbove is { } group)
        {
            top = group.Rectangle;
            top._wishedAxes = 0;
            if (!top.FitsWidth && !top.FitsHeight)
            {
                top.ForgetBelow();
                return;
            }
        }

        top.Forget();
    }

    /// <summary>Discards the computed values of this rectangle and its descendants.</summary>
    /// <remarks>If this rectangle has no computed values, its descendants have none either.</remarks>
    internal void Forget()
    {
        if (_knownAxes == 0 && !_isPlaced)
        {
            return;
        }

        _knownAxes = 0;
        _wishedAxes &= ~HeightAxis;
        _isPlaced = false;
        Object.Moved();
        ForgetBelow();
    }

    internal void ForgetBelow()
    {
        var children = Object.Children;
        for (var i = 0; i < children.Count; i++)
        {
            children[i].Rectangle?.Forget();
        }
    }

    private float ComputeWish(int axis)
    {
        if (axis == 1 && AspectRatio > 0)
        {
            return Extent(0) / AspectRatio;
        }

        var fitsContent = axis == 0 ? FitsWidth : FitsHeight;
        if (!fitsContent)
        {
            return MathF.Max(0, SizeDelta[axis]);
        }

        var length = Group?.Measure(axis) ?? Graphic?.Measure(axis) ?? 0;
        return axis == 0 ? MathF.Min(length, Widest) : length;
    }

    private void Resolve(int axis)
    {
        var parentLength = Above?.Extent(axis) ?? 0;
        var group = GroupAbove;
        if (group != null)
        {
            // The group sets the size and position of all its children.
            group.Arrange(axis);
            return;
        }

        var hasPreferredLength = axis == 0 ? FitsWidth : FitsHeight || AspectRatio > 0;
        var stretchedLength = parentLength * (AnchorMax - AnchorMin)[axis];
        var length = hasPreferredLength ? Wish(axis) : MathF.Max(0, stretchedLength + SizeDelta[axis]);
        _size = _size.WithElement(axis, length);
        _knownAxes |= 1 << axis;
    }
}
