namespace Nexo;

/// <summary>Room kept free along the four sides.</summary>
public readonly record struct Insets(float Left, float Bottom, float Right, float Top)
{
    public Insets(float sides, float ends)
        : this(sides, ends, sides, ends)
    {
    }

    public static implicit operator Insets(float all) => new(all, all);

    /// <summary>Before the content along x (0) or y (1).</summary>
    internal float Start(int axis) => axis == 0 ? Left : Bottom;

    internal float Sum(int axis) => axis == 0 ? Left + Right : Bottom + Top;
}
