using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>
/// Suppresses X11 errors while a window is destroyed. The window manager may remove the frame while SDL queries it, and the error would end
/// the program.
/// </summary>
internal static unsafe partial class X11Errors
{
    /// <summary>Ignores all X11 errors from now on.</summary>
    public static void Ignore()
    {
        if (VideoSystem.IsX11)
        {
            _ = XSetErrorHandler(&HandleError);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int HandleError(nint display, nint error) => 0;

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}
