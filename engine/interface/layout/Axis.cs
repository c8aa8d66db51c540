namespace Nexo;

/// <summary>The axes of the layout. Their values are indexes into a vector.</summary>
internal static class Axis
{
    /// <summary>The index of the horizontal axis, for widths.</summary>
    public const int X = 0;

    /// <summary>The index of the vertical axis, for heights.</summary>
    public const int Y = 1;
}
