using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Detects whether the window is visible under Wayland. The compositor does not report this, but sends frame callbacks only for visible
/// windows.
/// </summary>
/// <remarks>Must be used on the main thread.</remarks>
internal sealed unsafe partial class WaylandVisibilityDetector : IDisposable
{
    private const string Library = "libwayland-client.so.0";

    /// <summary>
    /// The number of frames that the program must have drawn without a frame callback before the window can count as hidden. Without this
    /// minimum, the window would count as hidden after the program itself was suspended.
    /// </summary>
    private const int MinFramesWithoutCallback = 20;

    /// <summary>
    /// How long the compositor must have sent no frame callback before the window can count as hidden. Some compositors send one callback
    /// per second even for an invisible window.
    /// </summary>
    private static readonly TimeSpan CallbackTimeout = TimeSpan.FromSeconds(3);

    private static readonly nint CallbackInterface = NativeLibrary.GetExport(NativeLibrary.Load(Library), "wl_callback_interface");
    private static readonly nint* Listener = CreateListener();
    private static WaylandVisibilityDetector? _activeInstance;

    private readonly nint _surface;
    private nint _callback;
    private long _requestedAt;
    private int _framesSinceRequest;

    /// <param name="surface">The window's wl_surface.</param>
    public WaylandVisibilityDetector(nint surface)
    {
        _surface = surface;
        _activeInstance = this;
    }

    /// <summary>Whether the window is hidden. This is assumed if the compositor has stopped sending frame callbacks.</summary>
    public bool IsHidden { get; private set; }

    /// <summary>
    /// Requests a frame callback from the compositor, unless a request is pending. If the callback does not arrive in time, the window
    /// counts as hidden. Called before each frame.
    /// </summary>
    public void RequestCallback()
    {
        const uint FrameRequest = 3;
        if (_callback == 0)
        {
            nint newCallbackId = 0;
            _callback = wl_proxy_marshal_array_constructor(_surface, FrameRequest, &newCallbackId, CallbackInterface);
            _ = wl_proxy_add_listener(_callback, Listener, 0);
            _requestedAt = Stopwatch.GetTimestamp();
            _framesSinceRequest = 0;
        }

        _framesSinceRequest++;
        IsHidden = _framesSinceRequest > MinFramesWithoutCallback && Stopwatch.GetElapsedTime(_requestedAt) > CallbackTimeout;
    }

    /// <summary>Marks the window as visible, and discards the pending frame callback.</summary>
    public void MarkVisible()
    {
        if (_callback != 0)
        {
            wl_proxy_destroy(_callback);
            _callback = 0;
        }

        IsHidden = false;
    }

    public void Dispose()
    {
        MarkVisible();
        _activeInstance = null;
    }

    private static nint* CreateListener()
    {
        var listener = (nint*)RuntimeHelpers.AllocateTypeAssociatedMemory(typeof(WaylandVisibilityDetector), sizeof(nint));
        *listener = (nint)(delegate* unmanaged[Cdecl]<nint, nint, uint, void>)&OnFrameCallback;
        return listener;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnFrameCallback(nint state, nint callback, uint time)
    {
        if (_activeInstance!.IsHidden)
        {
            // Wakes the main loop, which waits for an event while the window is hidden.
            var wakeUp = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
            SDL_PushEvent(&wakeUp);
        }

        _activeInstance.MarkVisible();
    }

    [LibraryImport(Library)]
    private static partial nint wl_proxy_marshal_array_constructor(nint proxy, uint request, nint* arguments, nint newInterface);

    [LibraryImport(Library)]
    private static partial int wl_proxy_add_listener(nint proxy, nint* listener, nint state);

    [LibraryImport(Library)]
    private static partial void wl_proxy_destroy(nint proxy);
}
