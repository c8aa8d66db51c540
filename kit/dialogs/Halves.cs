using Nexo;

namespace Kit;

/// <summary>A wide window that shows a picture in its left half and asks about it in the right one.</summary>
public static class Halves
{
    /// <summary>Keeps the picture and the question together in the widest windows.</summary>
    private const float Furthest = 820;

    /// <summary>How far the middle of a half is from that of the window, in units of the screen.</summary>
    public static float Middle => MathF.Min(((2 * Layout.Beside) + Canvas.Reference.X) / 4, Furthest);
}
