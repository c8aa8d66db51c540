using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>
/// Hears that the player logs off or shuts Windows down. The system ends the program as soon as its window has answered, so everything that
/// belongs to the end is done before the answer. Belongs to the main thread.
/// </summary>
internal sealed unsafe partial class SessionEnd : IDisposable
{
    private const int WindowProcedure = -4;
    private const uint SessionEnds = 0x16;
    private static Action? _onEnd;
    private static nint _usual;
    private readonly nint _window;

    /// <param name="window">The system's handle of the window.</param>
    /// <param name="onEnd">Called between frames.</param>
    public SessionEnd(nint window, Action onEnd)
    {
        (_window, _onEnd) = (window, onEnd);
        _usual = SetWindowLongPtr(window, WindowProcedure, (nint)(delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint>)&Hear);
    }

    public void Dispose()
    {
        SetWindowLongPtr(_window, WindowProcedure, _usual);
        _onEnd = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    private static nint Hear(nint window, uint message, nint isSo, nint reason)
    {
        if (message == SessionEnds && isSo != 0)
        {
            Nexo.Guard.Run(static () => _onEnd?.Invoke());
        }

        return CallWindowProc(_usual, window, message, isSo, reason);
    }

    [LibraryImport("user32", EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLongPtr(nint window, int index, nint value);

    [LibraryImport("user32", EntryPoint = "CallWindowProcW")]
    private static partial nint CallWindowProc(nint procedure, nint window, uint message, nint isSo, nint reason);
}
