using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>The engine's screen; 0 where the engine cannot tell.</summary>
public static class ScreenInfo
{
    /// <summary>Pixels.</summary>
    public static int Width => Ask(static () => Screen.Width, "ScreenInfo.Width threw an exception.");

    /// <summary>Pixels.</summary>
    public static int Height => Ask(static () => Screen.Height, "ScreenInfo.Height threw an exception.");

    /// <summary>Dots per inch.</summary>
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
