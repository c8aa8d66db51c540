using System.Numerics;

namespace Nexo;

/// <summary>Arranges its children in rows of equally sized cells, starting at the upper left.</summary>
public sealed class Grid : LayoutGroup
{
    public int Columns
    {
        get;
        set => SetField(ref field, Math.Max(1, value));
    } = 1;

    /// <summary>The size of a cell. If the width is 0, the columns share the available width.</summary>
    public Vector2 CellSize
    {
        get;
        set => SetField(ref field, value);
    }

    public Vector2 Gap
    {
        get;
        set => SetField(ref field, value);
    }

    internal override float Measure(int axis)
    {
        return GetLength(axis, CountLines(axis)) + Padding.GetSum(axis);
    }

    internal override void Arrange(int axis)
    {
        var space = UiTransform.GetLength(axis) - Padding.GetSum(axis);
        var gap = Gap[axis];
        var cellSize = CellSize[axis];
        if (axis == Axis.X && cellSize == 0)
        {
            cellSize = (space - (gap * (Columns - 1))) / Columns;
        }

        var lineCount = CountLines(axis);
        var usedSpace = (lineCount * (cellSize + gap)) - gap;
        var start = Padding.GetStart(axis) + ((space - usedSpace) * Alignment[axis]);

        var index = 0;
        var cellIndex = 0;
        while (FindNextChild(ref index) is { } child)
        {
            // Rows are numbered from the top, but positions are measured from the bottom.
            var lineIndex = axis == Axis.X ? cellIndex % Columns : lineCount - 1 - (cellIndex / Columns);
            child.SetLayout(axis, start + (lineIndex * (cellSize + gap)), cellSize);
            cellIndex++;
        }
    }

    private float GetLength(int axis, int lineCount) => MathF.Max(0, (lineCount * (CellSize[axis] + Gap[axis])) - Gap[axis]);

    /// <summary>Returns the number of columns (<see cref="Axis.X"/>) or rows (<see cref="Axis.Y"/>).</summary>
    private int CountLines(int axis) => axis == Axis.X ? Columns : (CountChildren() + Columns - 1) / Columns;

    private int CountChildren()
    {
        var count = 0;
        var index = 0;
        while (FindNextChild(ref index) != null)
        {
            count++;
        }

        return count;
    }
}
