using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Keeps the game running while the player moves or resizes the window. Windows and macOS block the event loop during that time, so frames
/// are shown from an SDL callback.
/// </summary>
internal sealed unsafe class LiveResize : IDisposable
{
    private static Action? _showFrame;

    /// <param name="showFrame">Called on the main thread. Must not throw.</param>
    public LiveResize(Action showFrame)
    {
        _showFrame = showFrame;
        SDL_AddEventWatch(&OnEvent, 0);
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&OnEvent, 0);
        _showFrame = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnEvent(nint state, SDL_Event* sdlEvent)
    {
        const int DuringResize = 1;
        var isResizing = sdlEvent->type == (uint)SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && sdlEvent->window.data1 == DuringResize;
        if (isResizing && MainThread.IsCurrent)
        {
            _showFrame?.Invoke();
        }

        return true;
    }
}
