namespace Nexo;

/// <summary>Places the rectangles of the interface.</summary>
public static class Layout
{
    internal static void Refresh()
    {
    }
}
