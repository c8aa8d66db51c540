using System.Numerics;

namespace Nexo;

/// <content>Computes positions and sizes from parent to child. Each axis is computed separately and only when it is read.</content>
public sealed partial class UiTransform
{
    private const int HeightFlag = 2;
    private const int AllAxes = 3;
    private Vector2 _anchoredPosition;
    private Vector2 _size;
    private Vector2 _preferredSize;
    private int _computedAxes;
    private int _computedPreferredAxes;
    private bool _isPositionComputed;

    /// <summary>The enabled layout group that arranges the children, or null.</summary>
    internal LayoutGroup? Group
    {
        get => field is { Enabled: true, IsRemoved: false } ? field : null;
        set;
    }

    internal Graphic? Graphic { get; set; }

    /// <summary>Whether a layout group must still compute the position of this element.</summary>
    internal bool AwaitsLayout => _computedAxes != AllAxes && ParentGroup != null;

    private UiTransform? ParentTransform => IsAlive ? Object.Parent?.UiTransform : null;

    /// <summary>The layout group that arranges this element, or null.</summary>
    private LayoutGroup? ParentGroup
    {
        get
        {
            var group = ParentTransform?.Group;
            return group != null && group.Includes(this) ? group : null;
        }
    }

    /// <summary>The point of the parent that the pivot is attached to, from 0 to 1.</summary>
    private Vector2 AnchorPoint => AnchorMin + ((AnchorMax - AnchorMin) * Pivot);

    /// <summary>The point that the pivot is attached to, in the parent's coordinates.</summary>
    private Vector2 AnchorPosition
    {
        get
        {
            var parent = ParentTransform;
            return parent == null ? Vector2.Zero : (AnchorPoint - parent.Pivot) * parent.Size;
        }
    }

    internal override void OnAttached()
    {
        Object.UiTransform = this;
        Object.InvalidateWorldMatrix();
        InvalidateChildren();
        ParentTransform?.OnChildrenChanged();
    }

    /// <summary>Returns the width (<see cref="Axis.X"/>) or height (<see cref="Axis.Y"/>).</summary>
    internal float GetLength(int axis)
    {
        if ((_computedAxes & (1 << axis)) == 0)
        {
            ComputeLength(axis);
        }

        return _size[axis];
    }

    /// <summary>Returns the preferred width (<see cref="Axis.X"/>) or height (<see cref="Axis.Y"/>).</summary>
    /// <remarks>The preferred height may depend on the width, but the width never depends on the height.</remarks>
    internal float GetPreferredLength(int axis)
    {
        if ((_computedPreferredAxes & (1 << axis)) == 0)
        {
            // The length is computed first, because computing the height may also change the preferred width.
            var length = ComputePreferredLength(axis);
            _preferredSize = _preferredSize.WithElement(axis, length);
            _computedPreferredAxes |= 1 << axis;
        }

        return _preferredSize[axis];
    }

    /// <summary>Returns whether the width (<see cref="Axis.X"/>) or height (<see cref="Axis.Y"/>) depends on the parent.</summary>
    /// <remarks>In a layout group, such an element fills the free space.</remarks>
    internal bool IsStretched(int axis) => AnchorMin[axis] != AnchorMax[axis];

    /// <summary>Sets the size and position that a layout group has computed. Called by the group.</summary>
    /// <param name="start">The distance from the left or lower edge of the parent.</param>
    internal void SetLayout(int axis, float start, float length)
    {
        var anchor = ParentTransform!.GetLength(axis) * AnchorPoint[axis];
        _size = _size.WithElement(axis, length);
        _computedAxes |= 1 << axis;
        _anchoredPosition = _anchoredPosition.WithElement(axis, start + (Pivot[axis] * length) - anchor);
    }

    /// <summary>Computes the local position of the object, unless it is up to date.</summary>
    internal void UpdatePosition()
    {
        if (_isPositionComputed)
        {
            return;
        }

        var origin = AnchorPosition;

        // If a layout group arranges this element, reading the size also computes the anchored position.
        _ = Size;
        _isPositionComputed = true;
        Object.SetComputedPosition(origin + _anchoredPosition);
    }

    /// <summary>Adopts a local position that other code has set on the object.</summary>
    internal void AdoptPosition(Vector2 local) => _anchoredPosition = local - AnchorPosition;

    /// <summary>Called after a child has been added, removed, moved among its siblings, activated or deactivated.</summary>
    internal void OnChildrenChanged()
    {
        if (Group != null)
        {
            OnContentChanged();
            InvalidateChildren();
        }
    }

    /// <summary>Called when the preferred size of the content may have changed.</summary>
    internal void OnContentChanged()
    {
        if (FitsContentWidth || FitsContentHeight)
        {
            InvalidateLayout();
        }
    }

    /// <summary>Discards the computed values of this element and of all elements that depend on it.</summary>
    internal void InvalidateLayout()
    {
        var outermost = this;
        _computedPreferredAxes = 0;
        while (outermost.ParentGroup is { } group)
        {
            outermost = group.UiTransform;
            outermost._computedPreferredAxes = 0;

            // The size of this group does not depend on its content, so its own parents are not affected.
            if (!outermost.FitsContentWidth && !outermost.FitsContentHeight)
            {
                outermost.InvalidateChildren();
                return;
            }
        }

        outermost.Invalidate();
    }

    /// <summary>Discards the computed values of this element and its descendants.</summary>
    /// <remarks>If this element has no computed values, its descendants have none either.</remarks>
    internal void Invalidate()
    {
        if (_computedAxes == 0 && !_isPositionComputed)
        {
            return;
        }

        _computedAxes = 0;

        // The preferred height may depend on the width. The preferred width remains valid.
        _computedPreferredAxes &= ~HeightFlag;
        _isPositionComputed = false;
        Object.InvalidateWorldMatrix();
        InvalidateChildren();
    }

    internal void InvalidateChildren()
    {
        var children = Object.Children;
        for (var i = 0; i < children.Count; i++)
        {
            children[i].UiTransform?.Invalidate();
        }
    }

    private float ComputePreferredLength(int axis)
    {
        if (axis == Axis.Y && AspectRatio > 0)
        {
            return GetLength(Axis.X) / AspectRatio;
        }

        var fitsContent = axis == Axis.X ? FitsContentWidth : FitsContentHeight;
        if (!fitsContent)
        {
            return MathF.Max(0, SizeDelta[axis]);
        }

        var length = Group?.Measure(axis) ?? Graphic?.Measure(axis) ?? 0;
        return axis == Axis.X ? MathF.Min(length, MaxWidth) : length;
    }

    private void ComputeLength(int axis)
    {
        var group = ParentGroup;
        if (group != null)
        {
            // The group sets the size and position of all its children.
            group.Arrange(axis);
            return;
        }

        var parentLength = ParentTransform?.GetLength(axis) ?? 0;
        var hasPreferredLength = axis == Axis.X ? FitsContentWidth : (FitsContentHeight || AspectRatio > 0);
        var stretchedLength = parentLength * (AnchorMax - AnchorMin)[axis];
        var length = hasPreferredLength ? GetPreferredLength(axis) : MathF.Max(0, stretchedLength + SizeDelta[axis]);
        _size = _size.WithElement(axis, length);
        _computedAxes |= 1 << axis;
    }
}
