using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Speaks to the program that arranges the windows under X11, about one of them. SDL waits until a window is shown, but one on another desktop is not
/// before the player goes there.
/// </summary>
internal sealed unsafe partial class WindowManager
{
    private const string Library = "libX11.so.6";

    /// <summary>Milliseconds. A new window that is not shown by then has opened on another desktop, and the game rests until the player goes there.</summary>
    private const ulong Patience = 1000;

    private readonly SDL_Window* _window;
    private readonly nint _display;
    private readonly nint _handle;
    private readonly nint _root;

    public WindowManager(SDL_Window* window)
    {
        var facts = SDL_GetWindowProperties(window);
        _window = window;
        _display = SDL_GetPointerProperty(facts, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        _handle = (nint)SDL_GetNumberProperty(facts, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);
        _root = XRootWindow(_display, (int)SDL_GetNumberProperty(facts, SDL_PROP_WINDOW_X11_SCREEN_NUMBER, 0));
    }

    /// <summary>Whether there is one that takes wishes. The simplest know no desktops, and some screens have none.</summary>
    private bool Listens => Read(_root, "_NET_SUPPORTING_WM_CHECK") != null;

    /// <summary>Shows a new window.</summary>
    public void Show()
    {
        if (!Listens)
        {
            SDL_ShowWindow(_window);
            return;
        }

        _ = XMapRaised(_display, _handle);
        for (var start = SDL_GetTicks(); (SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_HIDDEN) != 0 && SDL_GetTicks() - start < Patience; SDL_Delay(1))
        {
            SDL_PumpEvents();
        }
    }

    /// <summary>Brings the window to the player, wherever it is, as a taskbar does.</summary>
    public void Fetch()
    {
        const uint AllDesktops = uint.MaxValue;
        const int Remove = 0;
        const int ForThePlayer = 2;
        if (!Listens)
        {
            // Others would forget on which desktops a minimised window belongs.
            _ = XMapRaised(_display, _handle);
        }

        if (Read(_root, "_NET_CURRENT_DESKTOP") is { } desktop && Read(_handle, "_NET_WM_DESKTOP") != AllDesktops)
        {
            Ask("_NET_WM_DESKTOP", (nint)desktop, ForThePlayer);
        }

        // Of a window that is rolled up, only the title would come.
        Ask("_NET_WM_STATE", Remove, Atom("_NET_WM_STATE_SHADED"), 0, ForThePlayer);
        Ask("_NET_ACTIVE_WINDOW", ForThePlayer);
        _ = XFlush(_display);
    }

    private nint Atom(string name) => XInternAtom(_display, name, 0);

    private uint? Read(nint from, string name)
    {
        nint* value;
        nint kind, count, rest;
        int format;
        if (XGetWindowProperty(_display, from, Atom(name), 0, 1, 0, 0, &kind, &format, &count, &rest, &value) != 0 || value == null)
        {
            return null;
        }

        uint? number = count == 1 ? (uint)*value : null;
        _ = XFree(value);
        return number;
    }

    private void Ask(string wish, nint first, nint second = 0, nint third = 0, nint fourth = 0)
    {
        const nint ThoseWhoArrangeWindows = (1 << 19) | (1 << 20);
        var message = new Message(_handle, Atom(wish), first, second, third, fourth);
        _ = XSendEvent(_display, _root, 0, ThoseWhoArrangeWindows, &message);
    }

    [LibraryImport(Library)]
    private static partial nint XRootWindow(nint display, int screen);

    [LibraryImport(Library)]
    private static partial int XMapRaised(nint display, nint window);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport(Library)]
    private static partial int XGetWindowProperty(
        nint display, nint window, nint property, nint offset, nint length, int delete, nint wanted, nint* kind, int* format, nint* count, nint* rest, nint** value);

    [LibraryImport(Library)]
    private static partial int XFree(void* memory);

    [LibraryImport(Library)]
    private static partial int XSendEvent(nint display, nint window, int propagate, nint receivers, Message* message);

    [LibraryImport(Library)]
    private static partial int XFlush(nint display);

    /// <summary>What one program tells another, as large as any event.</summary>
    [StructLayout(LayoutKind.Sequential, Size = 192)]
    private readonly struct Message(nint window, nint subject, nint first, nint second, nint third, nint fourth)
    {
        private readonly int _kind = 33;
        private readonly nint _number;
        private readonly int _isSent;
        private readonly nint _display;
        private readonly nint _window = window;
        private readonly nint _subject = subject;
        private readonly int _format = 32;
        private readonly nint _first = first;
        private readonly nint _second = second;
        private readonly nint _third = third;
        private readonly nint _fourth = fourth;
    }
}
