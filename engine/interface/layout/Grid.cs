using System.Numerics;

namespace Nexo;

/// <summary>Arranges its children in rows of equally sized cells, starting at the upper left.</summary>
public sealed class Grid : LayoutGroup
{
    public int Columns
    {
        get;
        set => Change(ref field, Math.Max(1, value));
    } = 1;

    /// <summary>The size of a cell. If the width is 0, the columns share the available width.</summary>
    public Vector2 Cell
    {
        get;
        set => Change(ref field, value);
    }

    public Vector2 Gap
    {
        get;
        set => Change(ref field, value);
    }

    internal override float Measure(int axis)
    {
        var lines = axis == 0 ? Columns : (Count() + Columns - 1) / Columns;
        return Span(axis, lines) + Padding.Sum(axis);
    }

    internal override void Arrange(int axis)
    {
        var room = Rectangle.Extent(axis) - Padding.Sum(axis);
        var cell = axis == 0 && Cell.X == 0 ? (room - (Gap.X * (Columns - 1))) / Columns : Cell[axis];
        var lines = axis == 0 ? Columns : (Count() + Columns - 1) / Columns;
        var used = (lines * (cell + Gap[axis])) - Gap[axis];
        var start = Padding.Start(axis) + ((room - used) * Alignment[axis]);
        for (int i = 0, number = 0; Next(ref i) is { } child; number++)
        {
            var line = axis == 0 ? number % Columns : lines - 1 - (number / Columns);
            child.Give(axis, start + (line * (cell + Gap[axis])), cell);
        }
    }

    private float Span(int axis, int lines) => MathF.Max(0, (lines * (Cell[axis] + Gap[axis])) - Gap[axis]);

    private int Count()
    {
        var count = 0;
        for (var i = 0; Next(ref i) != null;)
        {
            count++;
        }

        return count;
    }
}
