using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>Properties of the engine's screen. A property is 0 if the engine cannot determine it.</summary>
public static class ScreenInfo
{
    /// <summary>The width in pixels.</summary>
    public static int Width => Ask(static () => Screen.Width, "ScreenInfo.Width threw an exception.");

    /// <summary>The height in pixels.</summary>
    public static int Height => Ask(static () => Screen.Height, "ScreenInfo.Height threw an exception.");

    /// <summary>The resolution in dots per inch.</summary>
    public static float Dpi => Ask(static () => Screen.Dpi, "ScreenInfo.Dpi threw an exception.");

    private static T Ask<T>(Func<T> query, string failure)
        where T : struct
    {
        try
        {
            return query();
        }
        catch (Exception e)
        {
            Log<ScreenInfoLog>.Error(e, failure);
            return default;
        }
    }
}

/// <summary>The log category of <see cref="ScreenInfo"/>.</summary>
public class ScreenInfoLog;
