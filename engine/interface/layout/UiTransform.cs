using System.Numerics;

namespace Nexo;

/// <summary>The position and size of a UI element within its parent.</summary>
/// <remarks>
/// Values are computed when they are first read, even for inactive objects, and cached until something that they depend on changes.
/// </remarks>
public sealed partial class UiTransform : Component
{
    /// <summary>The point of the parent that the lower left corner is attached to, as a fraction of the parent's size.</summary>
    /// <remarks><see cref="Anchor"/> defines common values.</remarks>
    public Vector2 AnchorMin
    {
        get;
        set => SetField(ref field, value);
    } = new(0.5f);

    /// <summary>The point of the parent that the upper right corner is attached to, as a fraction of the parent's size.</summary>
    /// <remarks>If the point differs from <see cref="AnchorMin"/>, the size depends on the parent.</remarks>
    public Vector2 AnchorMax
    {
        get;
        set => SetField(ref field, value);
    } = new(0.5f);

    /// <summary>The centre for positioning, rotation and scaling, from (0, 0) at the lower left to (1, 1) at the upper right.</summary>
    public Vector2 Pivot
    {
        get;
        set => SetField(ref field, value);
    } = new(0.5f);

    /// <summary>The size minus the distance between the anchors. If the anchors are equal, this is the size itself.</summary>
    public Vector2 SizeDelta
    {
        get;
        set => SetField(ref field, value);
    } = new(100);

    /// <summary>Whether the width adapts to the content, such as text, an image or a row of other elements.</summary>
    public bool FitsContentWidth
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>The maximum width if <see cref="FitsContentWidth"/> is set.</summary>
    public float MaxWidth
    {
        get;
        set => SetField(ref field, value);
    } = float.PositiveInfinity;

    /// <summary>Whether the height adapts to the content.</summary>
    public bool FitsContentHeight
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>The width divided by the height, or 0 if the height does not depend on the width.</summary>
    public float AspectRatio
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>The share of the free space in a row or column that this element takes up, or 0 to keep its size.</summary>
    /// <remarks>An element whose anchors differ along the row or column takes up one share even if this value is 0.</remarks>
    public float GrowShare
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>Whether the layout group of the parent ignores this element.</summary>
    public bool IgnoresLayout
    {
        get;
        set
        {
            SetField(ref field, value);
            ParentTransform?.OnChildrenChanged();
        }
    }

    /// <summary>The position of the pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get
        {
            UpdatePosition();
            return _anchoredPosition;
        }

        set
        {
            if (_anchoredPosition != value || !_isPositionComputed)
            {
                _anchoredPosition = value;
                _isPositionComputed = false;
                if (IsAlive)
                {
                    Object.InvalidateWorldMatrix();
                }
            }
        }
    }

    public Vector2 Size
    {
        get => new(GetLength(Axis.X), GetLength(Axis.Y));
        set => SizeDelta = value - ((ParentTransform?.Size ?? Vector2.Zero) * (AnchorMax - AnchorMin));
    }

    /// <summary>The area of the element in its own units, with the origin at the pivot.</summary>
    public Rect Area
    {
        get
        {
            var size = Size;
            return new Rect(-Pivot.X * size.X, -Pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>The canvas that contains this element, or null.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();

    /// <summary>Converts an area from the units of this element to screen coordinates.</summary>
    public Rect ToScreen(Rect area)
    {
        var canvas = Canvas;

        // The camera may have moved since the canvas was last adapted.
        canvas?.AdaptToView();
        var camera = canvas?.ViewCamera;
        var corner = Vector2.Transform(new Vector2(area.X, area.Y), Object.WorldMatrix);
        var oppositeCorner = Vector2.Transform(new Vector2(area.Right, area.Top), Object.WorldMatrix);
        if (camera != null)
        {
            corner = camera.WorldToScreen(corner);
            oppositeCorner = camera.WorldToScreen(oppositeCorner);
        }

        return new Rect(corner.X, corner.Y, oppositeCorner.X - corner.X, oppositeCorner.Y - corner.Y);
    }

    /// <summary>Converts a screen position to the units of this element. Returns false if the element is scaled to zero.</summary>
    /// <param name="camera">The camera that shows the position, or null for the camera of the canvas.</param>
    public bool TryGetLocalPoint(Vector2 screenPoint, out Vector2 point, Camera? camera = null)
    {
        var canvas = Canvas;
        canvas?.AdaptToView();
        camera ??= canvas?.ViewCamera;
        var worldPoint = camera?.ScreenToWorld(screenPoint) ?? screenPoint;
        var canInvert = Matrix3x2.Invert(Object.WorldMatrix, out var toLocal);
        point = canInvert ? Vector2.Transform(worldPoint, toLocal) : Vector2.Zero;
        return canInvert;
    }

    private void SetField<T>(ref T field, T value)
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
}
