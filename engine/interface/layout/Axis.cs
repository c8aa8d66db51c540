namespace Nexo;

/// <summary>The axes of the layout, as indices of the elements of a vector.</summary>
internal static class Axis
{
    /// <summary>The horizontal axis, along which lengths are widths.</summary>
    public const int X = 0;

    /// <summary>The vertical axis, along which lengths are heights.</summary>
    public const int Y = 1;
}
