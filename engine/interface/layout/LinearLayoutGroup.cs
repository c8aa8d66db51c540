namespace Nexo;

/// <summary>Arranges its children in a row or column.</summary>
public abstract class LinearLayoutGroup : LayoutGroup
{
    private readonly int _mainAxis;

    private protected LinearLayoutGroup(int along) => _mainAxis = along;

    /// <summary>The space between two adjacent children, in canvas units.</summary>
    public float Gap
    {
        get;
        set => SetField(ref field, value);
    }

    /// <summary>Whether all children are as wide as the column or as high as the row.</summary>
    public bool StretchesChildren
    {
        get;
        set => SetField(ref field, value);
    }

    internal override float Measure(int axis)
    {
        var isMainAxis = axis == _mainAxis;

        // There is one gap fewer than there are children.
        var length = isMainAxis ? -Gap : 0;
        var index = 0;
        while (FindNextChild(ref index) is { } child)
        {
            var childLength = child.GetPreferredLength(axis);
            length = isMainAxis ? length + Gap + childLength : MathF.Max(length, childLength);
        }

        return MathF.Max(0, length) + Padding.GetSum(axis);
    }

    internal override void Arrange(int axis)
    {
        if (axis == _mainAxis)
        {
            ArrangeAlongMainAxis();
        }
        else
        {
            ArrangeAcrossMainAxis(axis);
        }
    }

    private void ArrangeAlongMainAxis()
    {
        var length = UiTransform.GetLength(_mainAxis);
        var freeSpace = length - Measure(_mainAxis);
        var totalGrowthShares = GetTotalGrowthShares();
        var canGrow = totalGrowthShares > 0;

        // Rows start at the left, columns at the top.
        var isRow = _mainAxis == Axis.X;
        var offset = isRow ? Padding.Left : Padding.Top;
        if (!canGrow)
        {
            var alignment = isRow ? Alignment.X : 1 - Alignment.Y;
            offset += freeSpace * alignment;
        }

        var index = 0;
        while (FindNextChild(ref index) is { } child)
        {
            var additionalLength = canGrow ? freeSpace * GetGrowthShare(child) / totalGrowthShares : 0;
            var childLength = MathF.Max(0, child.GetPreferredLength(_mainAxis) + additionalLength);
            var start = isRow ? offset : length - offset - childLength;
            child.SetLayout(_mainAxis, start, childLength);
            offset += childLength + Gap;
        }
    }

    private void ArrangeAcrossMainAxis(int axis)
    {
        var space = UiTransform.GetLength(axis) - Padding.GetSum(axis);
        var index = 0;
        while (FindNextChild(ref index) is { } child)
        {
            var length = GetLengthAcross(child, axis, space);
            var start = Padding.GetStart(axis) + ((space - length) * Alignment[axis]);
            child.SetLayout(axis, start, length);
        }
    }

    private float GetLengthAcross(UiTransform child, int axis, float space)
    {
        if (child.IsStretched(axis))
        {
            return MathF.Max(0, space + child.SizeDelta[axis]);
        }

        return StretchesChildren ? space : child.GetPreferredLength(axis);
    }

    /// <summary>Returns the share of the free space that a child takes. Stretched children take one share by default.</summary>
    private float GetGrowthShare(UiTransform child)
    {
        if (child.GrowShare > 0)
        {
            return child.GrowShare;
        }

        return child.IsStretched(_mainAxis) ? 1 : 0;
    }

    private float GetTotalGrowthShares()
    {
        var sum = 0f;
        var index = 0;
        while (FindNextChild(ref index) is { } child)
        {
            sum += GetGrowthShare(child);
        }

        return sum;
    }
}

/// <summary>Arranges its children from left to right.</summary>
public sealed class Row() : LinearLayoutGroup(Axis.X);

/// <summary>Arranges its children from top to bottom.</summary>
public sealed class Column() : LinearLayoutGroup(Axis.Y);
