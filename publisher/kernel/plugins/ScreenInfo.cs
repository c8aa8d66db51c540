using Nexo;
using Quenza.Core.QLogger;

namespace Quenza.Core.NexoUtil;

/// <summary>Properties of the engine's screen. A property is 0 if the engine cannot determine it.</summary>
public static class ScreenInfo
{
    /// <summary>The screen width in pixels.</summary>
    public static int Width => GetOrDefault(static () => Screen.Width, "ScreenInfo.Width threw an exception.");

    /// <summary>The screen height in pixels.</summary>
    public static int Height => GetOrDefault(static () => Screen.Height, "ScreenInfo.Height threw an exception.");

    /// <summary>The screen resolution in dots per inch.</summary>
    public static float Dpi => GetOrDefault(static () => Screen.Dpi, "ScreenInfo.Dpi threw an exception.");

    private static T GetOrDefault<T>(Func<T> getValue, string errorMessage)
        where T : struct
    {
        try
        {
            return getValue();
        }
        catch (Exception e)
        {
            Log<ScreenInfoLog>.Error(e, errorMessage);
            return default;
        }
    }
}

/// <summary>The log category of <see cref="ScreenInfo"/>.</summary>
public class ScreenInfoLog;
