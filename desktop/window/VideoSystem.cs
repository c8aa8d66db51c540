using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// The video subsystem of SDL. Must be created before the first window and disposed after the last one, on the main thread.
/// </summary>
internal sealed unsafe class VideoSystem : IDisposable
{
    private const float InitialDisplayShare = 0.9f;

    public VideoSystem()
    {
        SDL_SetAppMetadata("Orchado"u8, null, "orchado"u8);
        // Signals are handled by TerminationSignals, unfinished text input is displayed by the game, and touches must not be reported
        // again as mouse events.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);

        // The click that brings the window to the front also counts as a click in the game.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw SystemLibraryChecker.CreateWindowException(SDL_GetError());
        }
    }

    public static bool IsX11 => SDL_GetCurrentVideoDriver() == "x11";

    public static bool IsWayland => SDL_GetCurrentVideoDriver() == "wayland";

    /// <summary>
    /// Returns the size and state in which the player last left the window. If none is stored, returns a size that nearly fills the main
    /// display.
    /// </summary>
    public WindowSize GetInitialSize(string dataFolder)
    {
        SDL_Rect display;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &display))
        {
            return new WindowSize(Screen.Width / 2, Screen.Height / 2);
        }

        if (WindowSize.Read(dataFolder, display.w, display.h) is { } storedSize)
        {
            return storedSize;
        }

        // Whole multiples of the aspect ratio let the portrait view fill its window exactly.
        var (aspectWidth, aspectHeight) = display.w > display.h ? (16, 10) : (9, 16);
        var largestMultiple = Math.Min(display.w / (float)aspectWidth, display.h / (float)aspectHeight);
        var multiple = (int)(largestMultiple * InitialDisplayShare);
        return new WindowSize(multiple * aspectWidth, multiple * aspectHeight);
    }

    /// <summary>Returns the factor that converts window sizes to pixels on the main display.</summary>
    public float GetPixelDensity()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetPrimaryDisplay());
        return mode != null && mode->pixel_density > 0 ? mode->pixel_density : 1;
    }

    /// <summary>
    /// Shuts down only the video subsystem, because shutting down all of SDL would block if the sound system does not respond.
    /// </summary>
    public void Dispose() => SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
}
