namespace Nexo;

/// <summary>Arranges its children one after another.</summary>
public abstract class Line : LayoutGroup
{
    private readonly int _along;

    private protected Line(int along) => _along = along;

    /// <summary>The space between two children.</summary>
    public float Gap
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>Whether all children are as wide as the column or as high as the row.</summary>
    public bool Stretches
    {
        get;
        set => Change(ref field, value);
    }

    internal override float Measure(int axis)
    {
        var sum = axis == _along ? -Gap : 0;
        for (var i = 0; Next(ref i) is { } child;)
        {
            sum = axis == _along ? sum + Gap + child.Wish(axis) : MathF.Max(sum, child.Wish(axis));
        }

        return MathF.Max(0, sum) + Padding.Sum(axis);
    }

    internal override void Arrange(int axis)
    {
        if (axis == _along)
        {
            ArrangeAlong();
        }
        else
        {
            ArrangeAcross(axis);
        }
    }

    private void ArrangeAlong()
    {
        var room = Rectangle.Extent(_along);
        var spare = room - Measure(_along);
        var shares = SumOfShares();

        // Rows start at the left, columns at the top.
        var isRow = _along == 0;
        var offset = isRow ? Padding.Left : Padding.Top;
        offset += shares > 0 ? 0 : spare * (isRow ? Alignment.X : 1 - Alignment.Y);
        for (var i = 0; Next(ref i) is { } child;)
        {
            var share = shares > 0 ? spare * ShareOf(child) / shares : 0;
            var extent = MathF.Max(0, child.Wish(_along) + share);
            child.Give(_along, isRow ? offset : room - offset - extent, extent);
            offset += extent + Gap;
        }
    }

    private void ArrangeAcross(int axis)
    {
        var room = Rectangle.Extent(axis) - Padding.Sum(axis);
        for (var i = 0; Next(ref i) is { } child;)
        {
            var extent = child.IsStretched(axis) ? MathF.Max(0, room + child.SizeDelta[axis]) : Stretches ? room : child.Wish(axis);
            child.Give(axis, Padding.Start(axis) + ((room - extent) * Alignment[axis]), extent);
        }
    }

    private float ShareOf(Rectangle child) => child.Flexible > 0 ? child.Flexible : child.IsStretched(_along) ? 1 : 0;

    private float SumOfShares()
    {
        var sum = 0f;
        for (var i = 0; Next(ref i) is { } child;)
        {
            sum += ShareOf(child);
        }

        return sum;
    }
}

/// <summary>Arranges its children from left to right.</summary>
public sealed class Row() : Line(0);

/// <summary>Arranges its children from top to bottom.</summary>
public sealed class Column() : Line(1);
