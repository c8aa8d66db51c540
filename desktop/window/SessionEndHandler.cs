using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;

namespace Orchado;

/// <summary>Ends the game when the player signs out of Windows or shuts it down. Must be used on the main thread.</summary>
internal sealed unsafe partial class SessionEndHandler : IDisposable
{
    private const int WindowProcedureIndex = -4;
    private const uint EndSessionMessage = 0x16;
    private static Action? _onEnd;
    private static nint _originalWindowProcedure;
    private readonly nint _window;

    /// <param name="window">The handle of the window (HWND).</param>
    /// <param name="onEnd">Called between frames. Must save all data before returning, because Windows may then end the process.</param>
    public SessionEndHandler(nint window, Action onEnd)
    {
        _window = window;
        _onEnd = onEnd;
        delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint> windowProcedure = &HandleMessage;
        _originalWindowProcedure = SetWindowLongPtr(window, WindowProcedureIndex, (nint)windowProcedure);
    }

    public void Dispose()
    {
        SetWindowLongPtr(_window, WindowProcedureIndex, _originalWindowProcedure);
        _onEnd = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    private static nint HandleMessage(nint window, uint message, nint wParam, nint lParam)
    {
        var isSessionEnding = message == EndSessionMessage && wParam != 0;
        if (isSessionEnding)
        {
            SafeInvoker.Run(static () => _onEnd?.Invoke());
        }

        return CallWindowProc(_originalWindowProcedure, window, message, wParam, lParam);
    }

    [LibraryImport("user32", EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLongPtr(nint window, int index, nint value);

    [LibraryImport("user32", EntryPoint = "CallWindowProcW")]
    private static partial nint CallWindowProc(nint procedure, nint window, uint message, nint wParam, nint lParam);
}
