using System.Numerics;

namespace Nexo;

/// <summary>
/// The place and size of an interface object within the rectangle above it. Everything is computed when it is first asked for,
/// for inactive objects too, and kept until something changes that it depends on.
/// </summary>
public sealed partial class Rectangle : Component
{
    /// <summary>Where the lower left corner holds on to the rectangle above; see <see cref="Anchor"/>.</summary>
    public Vector2 AnchorMin
    {
        get;
        set => Change(ref field, value);
    } = new(0.5f);

    /// <summary>Where the upper right corner holds on; away from <see cref="AnchorMin"/>, the size follows the one above.</summary>
    public Vector2 AnchorMax
    {
        get;
        set => Change(ref field, value);
    } = new(0.5f);

    /// <summary>The point of the rectangle by which it is placed, turned and scaled, from 0 to 1.</summary>
    public Vector2 Pivot
    {
        get;
        set => Change(ref field, value);
    } = new(0.5f);

    /// <summary>The size, or with stretched anchors the difference to the stretched size.</summary>
    public Vector2 SizeDelta
    {
        get;
        set => Change(ref field, value);
    } = new(100);

    /// <summary>The width follows what is inside: a text, a picture, a row of other rectangles.</summary>
    public bool FitsWidth
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>How wide what is inside may make this rectangle.</summary>
    public float Widest
    {
        get;
        set => Change(ref field, value);
    } = float.PositiveInfinity;

    /// <summary>The height follows what is inside.</summary>
    public bool FitsHeight
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Width divided by height, which then follows the width; 0 for a height of its own.</summary>
    public float AspectRatio
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>The share of the room left over in a row or column that this rectangle takes; 0 to keep its size.</summary>
    public float Flexible
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Keeps its own place within a group.</summary>
    public bool IgnoresLayout
    {
        get;
        set
        {
            Change(ref field, value);
            Above?.ChildrenChanged();
        }
    }

    /// <summary>The pivot's distance from the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get
        {
            Settle();
            return _anchoredPosition;
        }

        set
        {
            if (_anchoredPosition != value || !_isPlaced)
            {
                _anchoredPosition = value;
                _isPlaced = false;
                if (IsAlive)
                {
                    Object.Moved();
                }
            }
        }
    }

    public Vector2 Size
    {
        get => new(Extent(0), Extent(1));
        set => SizeDelta = value - ((Above?.Size ?? Vector2.Zero) * (AnchorMax - AnchorMin));
    }

    /// <summary>The rectangle in its own units, seen from its pivot.</summary>
    public Rect Area
    {
        get
        {
            var size = Size;
            return new Rect(-Pivot.X * size.X, -Pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>The canvas that shows this rectangle, if any.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();

    /// <summary>Where an area of this rectangle, given in its own units, lies on the screen.</summary>
    public Rect OnScreen(Rect area)
    {
        var canvas = Canvas;
        canvas?.Follow();
        var camera = canvas?.SeenBy;
        var low = Vector2.Transform(new Vector2(area.X, area.Y), Object.World);
        var high = Vector2.Transform(new Vector2(area.Right, area.Top), Object.World);
        (low, high) = (camera?.WorldToScreen(low) ?? low, camera?.WorldToScreen(high) ?? high);
        return new Rect(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    /// <summary>Where a screen point lies in this rectangle's own units; false when it is squeezed to nothing.</summary>
    /// <param name="camera">The camera through which the point is seen; the canvas's own one when left out.</param>
    public bool TryGetLocalPoint(Vector2 screenPoint, out Vector2 point, Camera? camera = null)
    {
        var canvas = Canvas;
        canvas?.Follow();
        var world = (camera ?? canvas?.SeenBy)?.ScreenToWorld(screenPoint) ?? screenPoint;
        var isSound = Matrix3x2.Invert(Object.World, out var inverse);
        point = isSound ? Vector2.Transform(world, inverse) : Vector2.Zero;
        return isSound;
    }

    private void Change<T>(ref T field, T value)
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
}
