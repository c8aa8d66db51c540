using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Keeps the game alive while the player drags the window or its border: Windows and macOS hold the program inside its event loop
/// then, so frames are shown from in there.
/// </summary>
internal sealed unsafe class LiveResize : IDisposable
{
    private static Action? _showFrame;

    /// <param name="showFrame">Must not throw.</param>
    public LiveResize(Action showFrame)
    {
        _showFrame = showFrame;
        SDL_AddEventWatch(&Watch, 0);
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&Watch, 0);
        _showFrame = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Watch(nint state, SDL_Event* happened)
    {
        const int DuringResize = 1;
        if (happened->type == (uint)SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && happened->window.data1 == DuringResize && MainThread.IsCurrent)
        {
            _showFrame?.Invoke();
        }

        return true;
    }
}
