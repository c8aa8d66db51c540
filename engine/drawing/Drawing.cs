namespace Nexo;

/// <summary>Turns the scene into the drawing list of the frame.</summary>
public static class Drawing
{
    /// <summary>The finished list of the last frame; hosts paint it.</summary>
    public static DrawList Frame { get; private set; } = new();

    internal static void BuildFrame()
    {
    }
}
