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
        var isAlong = axis == _along;
        var length = isAlong ? -Gap : 0;
        var index = 0;
        while (Next(ref index) is { } child)
        {
            var childLength = child.Wish(axis);
            length = isAlong ? length + Gap + childLength : MathF.Max(length, childLength);
        }

        return MathF.Max(0, length) + Padding.Sum(axis);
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
        var length = Rectangle.Extent(_along);
        var freeSpace = length - Measure(_along);
        var totalShares = SumOfShares();
        var hasShares = totalShares > 0;

        // Rows start at the left, columns at the top.
        var isRow = _along == 0;
        var offset = isRow ? Padding.Left : Padding.Top;
        if (!hasShares)
        {
            var alignment = isRow ? Alignment.X : 1 - Alignment.Y;
            offset += freeSpace * alignment;
        }

        var index = 0;
        while (Next(ref index) is { } child)
        {
            var additionalLength = hasShares ? freeSpace * ShareOf(child) / totalShares : 0;
            var childLength = MathF.Max(0, child.Wish(_along) + additionalLength);
            var start = isRow ? offset : length - offset - childLength;
            child.Give(_along, start, childLength);
            offset += childLength + Gap;
        }
    }

    private void ArrangeAcross(int axis)
    {
        var space = Rectangle.Extent(axis) - Padding.Sum(axis);
        var index = 0;
        while (Next(ref index) is { } child)
        {
            var length = GetLengthAcross(child, axis, space);
            var start = Padding.Start(axis) + ((space - length) * Alignment[axis]);
            child.Give(axis, start, length);
        }
    }

    private float GetLengthAcross(Rectangle child, int axis, float space)
    {
        if (child.IsStretched(axis))
        {
            return MathF.Max(0, space + child.SizeDelta[axis]);
        }

        return Stretches ? space : child.Wish(axis);
    }

    /// <summary>Returns the share of the free space that a child takes. Stretched children take one share by default.</summary>
    private float ShareOf(Rectangle child)
    {
        if (child.Flexible > 0)
        {
            return child.Flexible;
        }

        return child.IsStretched(_along) ? 1 : 0;
    }

    private float SumOfShares()
    {
        var sum = 0f;
        var index = 0;
        while (Next(ref index) is { } child)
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
