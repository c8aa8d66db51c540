using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Controls a window through the X11 window manager. SDL's own functions would block while the window is on another virtual desktop.
/// </summary>
internal sealed unsafe partial class X11Window
{
    private const string Library = "libX11.so.6";

    /// <summary>How long to wait for a new window to appear, in milliseconds.</summary>
    /// <remarks>
    /// If it takes longer, the window has probably opened on another virtual desktop. The game is then paused until the player switches to
    /// it.
    /// </remarks>
    private const ulong ShowTimeout = 1000;

    private readonly SDL_Window* _window;
    private readonly nint _display;
    private readonly nint _handle;
    private readonly nint _rootWindow;

    public X11Window(SDL_Window* window)
    {
        var properties = SDL_GetWindowProperties(window);
        _window = window;
        _display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        _handle = (nint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);
        _rootWindow = XRootWindow(_display, (int)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_SCREEN_NUMBER, 0));
    }

    /// <summary>Whether the screen has a window manager that accepts requests from programs, according to the EWMH standard.</summary>
    private bool HasEwmhWindowManager => ReadProperty(_rootWindow, "_NET_SUPPORTING_WM_CHECK") != null;

    /// <summary>Shows the new window, which is hidden when it is created.</summary>
    public void Show()
    {
        if (!HasEwmhWindowManager)
        {
            SDL_ShowWindow(_window);
            return;
        }

        // SDL_ShowWindow would block while the window is on another virtual desktop, so the wait for the window is limited here.
        _ = XMapRaised(_display, _handle);
        var deadline = SDL_GetTicks() + ShowTimeout;
        while ((SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_HIDDEN) != 0 && SDL_GetTicks() < deadline)
        {
            SDL_PumpEvents();
            SDL_Delay(1);
        }
    }

    /// <summary>Moves the window to the current virtual desktop and activates it, as a taskbar does.</summary>
    public void ActivateOnCurrentDesktop()
    {
        const uint AllDesktops = uint.MaxValue;
        const int RemoveState = 0;
        const int RequestedByUser = 2;
        if (!HasEwmhWindowManager)
        {
            // This call would make an EWMH window manager forget the virtual desktop of a minimised window, so such a window manager only
            // receives the requests below.
            _ = XMapRaised(_display, _handle);
        }

        var isOnAllDesktops = ReadProperty(_handle, "_NET_WM_DESKTOP") == AllDesktops;
        if (!isOnAllDesktops && ReadProperty(_rootWindow, "_NET_CURRENT_DESKTOP") is { } currentDesktop)
        {
            SendRequest("_NET_WM_DESKTOP", (nint)currentDesktop, RequestedByUser);
        }

        // A window that is rolled up would show only its title bar.
        SendRequest("_NET_WM_STATE", RemoveState, GetAtom("_NET_WM_STATE_SHADED"), data2: 0, data3: RequestedByUser);
        SendRequest("_NET_ACTIVE_WINDOW", RequestedByUser);
        _ = XFlush(_display);
    }

    private nint GetAtom(string name) => XInternAtom(_display, name, 0);

    /// <summary>Returns the value of a property that contains one number, or null if the window has no such property.</summary>
    private uint? ReadProperty(nint window, string name)
    {
        nint* value;
        nint type, count, remainingBytes;
        int format;
        var error = XGetWindowProperty(
            _display,
            window,
            GetAtom(name),
            offset: 0,
            length: 1,
            delete: 0,
            requestedType: 0,
            &type,
            &format,
            &count,
            &remainingBytes,
            &value);
        if (error != 0 || value == null)
        {
            return null;
        }

        uint? number = count == 1 ? (uint)*value : null;
        _ = XFree(value);
        return number;
    }

    private void SendRequest(string name, nint data0, nint data1 = 0, nint data2 = 0, nint data3 = 0)
    {
        const nint SubstructureNotify = 1 << 19;
        const nint SubstructureRedirect = 1 << 20;
        var message = new ClientMessage(_handle, GetAtom(name), data0, data1, data2, data3);
        _ = XSendEvent(_display, _rootWindow, 0, SubstructureNotify | SubstructureRedirect, &message);
    }

    [LibraryImport(Library)]
    private static partial nint XRootWindow(nint display, int screen);

    [LibraryImport(Library)]
    private static partial int XMapRaised(nint display, nint window);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport(Library)]
    private static partial int XGetWindowProperty(
        nint display, nint window, nint property, nint offset, nint length, int delete, nint requestedType,
        nint* type, int* format, nint* count, nint* remainingBytes, nint** value);

    [LibraryImport(Library)]
    private static partial int XFree(void* memory);

    [LibraryImport(Library)]
    private static partial int XSendEvent(nint display, nint window, int propagate, nint eventMask, ClientMessage* message);

    [LibraryImport(Library)]
    private static partial int XFlush(nint display);

    /// <summary>An X11 client message, padded to the size of an X11 event.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private readonly struct ClientMessage(nint window, nint type, nint data0, nint data1, nint data2, nint data3)
    {
        private const int ClientMessageEvent = 33;

        // X11 sends 32 bits of each value, although the fields are as large as a pointer.
        private const int BitsPerValue = 32;
        private readonly int _eventType = ClientMessageEvent;
        private readonly nint _serialNumber;
        private readonly int _isSynthetic;
        private readonly nint _display;
        private readonly nint _window = window;
        private readonly nint _type = type;
        private readonly int _format = BitsPerValue;
        private readonly nint _data0 = data0;
        private readonly nint _data1 = data1;
        private readonly nint _data2 = data2;
        private readonly nint _data3 = data3;
    }
}
