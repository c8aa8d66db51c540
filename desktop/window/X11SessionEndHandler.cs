using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Nexo;

namespace Orchado;

/// <summary>
/// Ends the game when the X11 server closes the connection. At the end of a desktop session, this is often the only notice that a program
/// receives.
/// </summary>
/// <remarks>Must be used on the main thread.</remarks>
internal sealed unsafe partial class X11SessionEndHandler : IDisposable
{
    private static Action? _onEnd;

    /// <param name="onEnd">Must save all data before returning, because Xlib then ends the process.</param>
    public X11SessionEndHandler(Action onEnd)
    {
        _onEnd = onEnd;
        _ = XSetIOErrorHandler(&HandleConnectionLoss);
    }

    public void Dispose() => _onEnd = null;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int HandleConnectionLoss(nint display)
    {
        EngineConsole.LogWarning("The X11 server has closed the connection. The game ends.");

        // A graphics driver can notice the loss on a thread of its own, which must not use the engine.
        if (MainThread.IsCurrent)
        {
            SafeInvoker.Run(static () => _onEnd?.Invoke());
        }

        return 0;
    }

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetIOErrorHandler(delegate* unmanaged[Cdecl]<nint, int> handler);
}
