namespace Nexo;

/// <summary>The widths of the margins on the four sides of a rectangle.</summary>
public readonly record struct Insets(float Left, float Bottom, float Right, float Top)
{
    public Insets(float sides, float ends)
        : this(sides, ends, sides, ends)
    {
    }

    public static implicit operator Insets(float all) => new(all, all);

    /// <summary>Returns the left (axis 0) or bottom (axis 1) margin.</summary>
    internal float GetStart(int axis) => axis == 0 ? Left : Bottom;

    internal float GetSum(int axis) => axis == 0 ? Left + Right : Bottom + Top;
}
