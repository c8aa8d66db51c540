namespace Nexo;

/// <summary>Fingers on the screen; the mouse with its button down is one.</summary>
public static class Touch
{
    internal static void Process()
    {
    }

    internal static void ReleaseAll()
    {
    }
}
