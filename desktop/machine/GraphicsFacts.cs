/*
 * Describes the graphics card from one of two sources, chosen by the driver name that SDL reports.
 * With an OpenGL driver and a current context, the texts and the memory size come from OpenGL
 * itself. Otherwise the version text is derived from the driver name, and on Windows the registry
 * adds vendor, name and memory. What cannot be found is given as "Unknown" or 0.
 */
using System.Runtime.InteropServices;
using Microsoft.Win32;
using Nexo;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Finds out what the graphics card is. OpenGL tells it, and so does the registry of Windows.</summary>
internal static unsafe class GraphicsFacts
{
    private const string Nobody = "Unknown";
    private const uint GlVendor = 0x1F00;
    private const uint GlRenderer = 0x1F01;
    private const uint GlVersion = 0x1F02;
    private const uint GlTotalKilobytes = 0x9048;
    private const string Adapter = @"HKEY_LOCAL_MACHINE\SYSTEM\CurrentControlSet\Control\Class\{4d36e968-e325-11ce-bfc1-08002be10318}\0000";

    public static GraphicsCard Unknown { get; } = new(Nobody, Nobody, GraphicsKind.Other, Nobody, 0);

    /// <param name="driver">What paints the window, as SDL names it.</param>
    public static GraphicsCard Read(string driver)
    {
        var kind = KindOf(driver);
        // OpenGL can only be queried through a context that is current on this thread, so without
        // one even an OpenGL driver takes the path below.
        if (kind == GraphicsKind.OpenGL && SDL_GL_GetCurrentContext() != null)
        {
            return FromOpenGl();
        }

        // "direct3d11" becomes "Direct3D 11", while "vulkan" stays as it is.
        var card = Unknown with { Kind = kind, VersionText = driver.Replace("direct3d", "Direct3D ", StringComparison.Ordinal) };
        // The registry holds the memory in bytes: 8589934592 >> 20 gives 8192 megabytes. A missing
        // value, or one that is not a 64-bit number, gives 0.
        return OperatingSystem.IsWindows()
            ? card with
            {
                Vendor = Registry.GetValue(Adapter, "ProviderName", null) as string ?? Nobody,
                Name = Registry.GetValue(Adapter, "DriverDesc", null) as string ?? Nobody,
                Megabytes = Registry.GetValue(Adapter, "HardwareInformation.qwMemorySize", null) is long bytes ? (int)(bytes >> 20) : 0,
            }
            : card;
    }

    private static GraphicsKind KindOf(string driver) => driver switch
    {
        "metal" => GraphicsKind.Metal,
        "vulkan" => GraphicsKind.Vulkan,
        _ when driver.StartsWith("direct3d", StringComparison.Ordinal) => GraphicsKind.Direct3D,
        _ when driver.StartsWith("opengl", StringComparison.Ordinal) => GraphicsKind.OpenGL,
        _ => GraphicsKind.Other,
    };

    private static GraphicsCard FromOpenGl()
    {
        var getString = (delegate* unmanaged<uint, nint>)SDL_GL_GetProcAddress("glGetString"u8);
        var getInteger = (delegate* unmanaged<uint, int*, void>)SDL_GL_GetProcAddress("glGetIntegerv"u8);
        var kilobytes = 0;
        // Without this extension the query is skipped and the size stays 0.
        if (SDL_GL_ExtensionSupported("GL_NVX_gpu_memory_info"u8))
        {
            getInteger(GlTotalKilobytes, &kilobytes);
        }

        return new GraphicsCard(Text(GlVendor), Text(GlRenderer), GraphicsKind.OpenGL, $"OpenGL {Text(GlVersion)}", kilobytes >> 10);

        string Text(uint name) => Marshal.PtrToStringUTF8(getString(name)) ?? Nobody;
    }
}
