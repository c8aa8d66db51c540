using System.Numerics;

namespace Nexo;

/// <summary>How places and sizes are computed: from above to below, one direction at a time, and only when somebody asks.</summary>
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

    /// <summary>What places the rectangles below this one, while it is switched on.</summary>
    internal LayoutGroup? Group
    {
        get => field is { Enabled: true, IsRemoved: false } ? field : null;
        set;
    }

    internal Graphic? Graphic { get; set; }

    /// <summary>True while a group is going to decide the place.</summary>
    internal bool AwaitsLayout => _knownAxes != Both && GroupAbove != null;

    private Rectangle? Above => IsAlive ? Object.Parent?.Rectangle : null;

    /// <summary>The group that places this rectangle, if any.</summary>
    private LayoutGroup? GroupAbove =>
        Above?.Group is { } group && group.Includes(this) ? group : null;

    /// <summary>The point of the rectangle above to which the pivot holds on, from 0 to 1.</summary>
    private Vector2 Hold => AnchorMin + ((AnchorMax - AnchorMin) * Pivot);

    /// <summary>The point to which the pivot holds on, in the units of the object above.</summary>
    private Vector2 Origin => Above is { } above ? (Hold - above.Pivot) * above.Size : Vector2.Zero;

    internal override void OnAttached()
    {
        Object.Rectangle = this;
        Object.Moved();
        ForgetBelow();
        Above?.ChildrenChanged();
    }

    /// <summary>The length along x (0) or y (1).</summary>
    internal float Extent(int axis)
    {
        if ((_knownAxes & (1 << axis)) == 0)
        {
            Resolve(axis);
        }

        return _size[axis];
    }

    /// <summary>The length that this rectangle would take by itself. A height may depend on the width, never the other way round.</summary>
    internal float Wish(int axis)
    {
        if ((_wishedAxes & (1 << axis)) == 0)
        {
            // Finding out a height may find out the width on the way.
            var length = ComputeWish(axis);
            _wish = _wish.WithElement(axis, length);
            _wishedAxes |= 1 << axis;
        }

        return _wish[axis];
    }

    /// <summary>Whether the length along x (0) or y (1) follows the rectangle above; in a group it then takes the room there is.</summary>
    internal bool IsStretched(int axis) => AnchorMin[axis] != AnchorMax[axis];

    /// <summary>Takes the length and place that a group has found, counted from the lower left corner above.</summary>
    internal void Give(int axis, float start, float extent)
    {
        _size = _size.WithElement(axis, extent);
        _knownAxes |= 1 << axis;
        _anchoredPosition = _anchoredPosition.WithElement(axis, start + (Pivot[axis] * extent) - (Above!.Extent(axis) * Hold[axis]));
    }

    /// <summary>Computes the local position if something has changed.</summary>
    internal void Settle()
    {
        if (!_isPlaced)
        {
            var origin = Origin;
            _ = Size;
            _isPlaced = true;
            Object.Settle(origin + _anchoredPosition);
        }
    }

    /// <summary>Follows a local position that was set from outside.</summary>
    internal void TakePlace(Vector2 local) => _anchoredPosition = local - Origin;

    /// <summary>A child came, went, moved among its siblings or was switched on or off.</summary>
    internal void ChildrenChanged()
    {
        if (Group != null)
        {
            ContentChanged();
            ForgetBelow();
        }
    }

    /// <summary>What is inside may have another size.</summary>
    internal void ContentChanged()
    {
        if (FitsWidth || FitsHeight)
        {
            Refresh();
        }
    }

    /// <summary>Computes this rectangle anew when it is next needed, and all others that depend on it.</summary>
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

    /// <summary>Drops what was computed here and below. Below a rectangle that knows nothing, none knows anything.</summary>
    internal void Forget()
    {
        if (_knownAxes != 0 || _isPlaced)
        {
            _knownAxes = 0;
            _wishedAxes &= ~HeightAxis;
            _isPlaced = false;
            Object.Moved();
            ForgetBelow();
        }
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

        if (axis == 0 ? !FitsWidth : !FitsHeight)
        {
            return MathF.Max(0, SizeDelta[axis]);
        }

        var length = Group?.Measure(axis) ?? Graphic?.Measure(axis) ?? 0;
        return axis == 0 ? MathF.Min(length, Widest) : length;
    }

    private void Resolve(int axis)
    {
        var room = Above?.Extent(axis) ?? 0;
        if (GroupAbove is { } group)
        {
            group.Arrange(axis);
            return;
        }

        var stretched = room * (AnchorMax - AnchorMin)[axis];
        var isWished = axis == 0 ? FitsWidth : FitsHeight || AspectRatio > 0;
        var extent = isWished ? Wish(axis) : MathF.Max(0, stretched + SizeDelta[axis]);
        _size = _size.WithElement(axis, extent);
        _knownAxes |= 1 << axis;
    }
}
