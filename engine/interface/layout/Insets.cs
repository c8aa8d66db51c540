namespace Nexo;

/// <summary>The widths of the margins on the four sides of a rectangle.</summary>
public readonly record struct Insets(float Left, float Bottom, float Right, float Top)
{
    public Insets(float sides, float ends)
        : this(sides, ends, sides, ends)
    {
    }

    public static implicit operator Insets(float all) => new(all, all);

    /// <summary>Returns the left (<see cref="Axis.X"/>) or bottom (<see cref="Axis.Y"/>) margin.</summary>
    internal float GetStart(int axis) => axis == Axis.X ? Left : Bottom;

    internal float GetSum(int axis) => axis == Axis.X ? Left + Right : Bottom + Top;
}
