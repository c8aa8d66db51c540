using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>The system's screens and window events, from before the first window to after the last one. Belongs to the main thread.</summary>
internal sealed unsafe class VideoSystem : IDisposable
{
    private const float ShareOfDisplay = 0.9f;

    public VideoSystem()
    {
        SDL_SetAppMetadata("Orchado"u8, null, "orchado"u8);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);

        // The click that brings the window to the front is meant for what it hits.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            throw SystemLibraries.NoWindow(SDL_GetError());
        }
    }

    public static bool IsX11 => SDL_GetCurrentVideoDriver() == "x11";

    public static bool IsWayland => SDL_GetCurrentVideoDriver() == "wayland";

    /// <summary>As the player has left the window, or else nearly as large as the main display has room for, and wide where that is.</summary>
    public WindowShape OpeningShape(string folder)
    {
        SDL_Rect room;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room))
        {
            return new WindowShape(Screen.Width / 2, Screen.Height / 2);
        }

        // Whole multiples, so that an upright view fills its window to the last pixel.
        var (across, up) = room.w > room.h ? (16, 10) : (9, 16);
        var part = (int)(Math.Min(room.w / (float)across, room.h / (float)up) * ShareOfDisplay);
        return WindowShape.Read(folder, room.w, room.h) ?? new WindowShape(part * across, part * up);
    }

    /// <summary>Real pixels for each unit of the window system on the main display.</summary>
    public float PixelDensity()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetPrimaryDisplay());
        return mode != null && mode->pixel_density > 0 ? mode->pixel_density : 1;
    }

    /// <summary>Ends no more of SDL than it has begun: the sound may hang, and then ends with the process.</summary>
    public void Dispose() => SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
}
