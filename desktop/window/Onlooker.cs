using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Knows whether anybody sees the window under Wayland. No program is told there that its window is minimised, but the desktop answers only
/// pictures that it has shown, however slow the machine is. Belongs to the main thread.
/// </summary>
internal sealed unsafe partial class Onlooker : IDisposable
{
    private const string Library = "libwayland-client.so.0";

    /// <summary>A program that stood still itself has not painted as many while it waited.</summary>
    private const int FewestPictures = 20;

    /// <summary>Some desktops answer one picture a second also for a window that nobody sees.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    private static readonly nint AnswerKind = NativeLibrary.GetExport(NativeLibrary.Load(Library), "wl_callback_interface");
    private static readonly nint* Listener = CreateListener();
    private static Onlooker? _current;

    private readonly nint _surface;
    private nint _question;
    private long _asked;
    private int _pictures;

    /// <param name="surface">What Wayland calls the content of the window.</param>
    public Onlooker(nint surface) => (_surface, _current) = (surface, this);

    public bool IsGone { get; private set; }

    /// <summary>Asks whether the next picture is shown; called before each.</summary>
    public void Ask()
    {
        const uint Frame = 3;
        if (_question == 0)
        {
            (_asked, _pictures) = (Stopwatch.GetTimestamp(), 0);
            nint answer = 0;
            _question = wl_proxy_marshal_array_constructor(_surface, Frame, &answer, AnswerKind);
            _ = wl_proxy_add_listener(_question, Listener, 0);
        }

        IsGone = ++_pictures > FewestPictures && Stopwatch.GetElapsedTime(_asked) > Patience;
    }

    /// <summary>Somebody is there again.</summary>
    public void Return()
    {
        if (_question != 0)
        {
            wl_proxy_destroy(_question);
        }

        (_question, IsGone) = (0, false);
    }

    public void Dispose()
    {
        Return();
        _current = null;
    }

    private static nint* CreateListener()
    {
        var listener = (nint*)RuntimeHelpers.AllocateTypeAssociatedMemory(typeof(Onlooker), sizeof(nint));
        *listener = (nint)(delegate* unmanaged[Cdecl]<nint, nint, uint, void>)&Hear;
        return listener;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Hear(nint state, nint question, uint time)
    {
        if (_current!.IsGone)
        {
            // The program waits for an event.
            var wake = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_USER };
            SDL_PushEvent(&wake);
        }

        _current.Return();
    }

    [LibraryImport(Library)]
    private static partial nint wl_proxy_marshal_array_constructor(nint proxy, uint request, nint* arguments, nint kind);

    [LibraryImport(Library)]
    private static partial int wl_proxy_add_listener(nint proxy, nint* listener, nint state);

    [LibraryImport(Library)]
    private static partial void wl_proxy_destroy(nint proxy);
}
