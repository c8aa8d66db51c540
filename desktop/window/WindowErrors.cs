using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>
/// While a window is taken down, its manager removes the frame around it, about which SDL may just be asking. Under X11 such a question ends the
/// program with an error, unless somebody takes the error.
/// </summary>
internal static unsafe partial class WindowErrors
{
    /// <summary>From now on no answer of the window system ends the program.</summary>
    public static void Ignore()
    {
        if (VideoSystem.IsX11)
        {
            _ = XSetErrorHandler(&Take);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Take(nint display, nint error) => 0;

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}
