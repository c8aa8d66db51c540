/*
 * Builds a GraphicsCard record from whichever source the active renderer allows. Read maps the
 * renderer name to an API, then asks OpenGL itself if a context is current, and otherwise falls
 * back to the registry on Windows. Fields that no source fills keep the values of Unknown, with 0
 * as the memory size. Nothing is cached here, so each call queries again.
 */
using System.Runtime.InteropServices;
using Microsoft.Win32;
using Nexo;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Reads the properties of the graphics card from OpenGL or the Windows registry.</summary>
internal static unsafe class GraphicsInfo
{
    private const string UnknownText = "Unknown";
    private const uint GlVendor = 0x1F00;
    private const uint GlRenderer = 0x1F01;
    private const uint GlVersion = 0x1F02;
    private const uint GlTotalVideoMemoryKilobytes = 0x9048;
    private const int KilobytesPerMegabyte = 1024;
    private const int BytesPerMegabyte = 1024 * 1024;
    private const string AdapterKey = @"HKEY_LOCAL_MACHINE\SYSTEM\CurrentControlSet\Control\Class\{4d36e968-e325-11ce-bfc1-08002be10318}\0000";

    public static GraphicsCard Unknown { get; } = new(UnknownText, UnknownText, GraphicsApi.Other, UnknownText, 0);

    /// <summary>Returns what is known about the graphics card. Its name and memory are only available with OpenGL or on Windows.</summary>
    /// <param name="rendererName">The name of the SDL renderer, such as "opengl" or "direct3d11".</param>
    public static GraphicsCard Read(string rendererName)
    {
        var api = ToGraphicsApi(rendererName);
        // OpenGL functions work only with a context that is current on the calling thread. Without
        // one, the code below still reports the API and the renderer name.
        if (api == GraphicsApi.OpenGL && SDL_GL_GetCurrentContext() != null)
        {
            return ReadOpenGlCard();
        }

        // "direct3d11" becomes "Direct3D 11", while a name such as "vulkan" stays as it is.
        var card = Unknown with { Api = api, VersionText = rendererName.Replace("direct3d", "Direct3D ", StringComparison.Ordinal) };
        if (!OperatingSystem.IsWindows())
        {
            return card;
        }

        // A missing key, a missing value or a value of another type all end as 0. 8589934592 bytes
        // give 8192 megabytes.
        var memoryBytes = Registry.GetValue(AdapterKey, "HardwareInformation.qwMemorySize", null) as long? ?? 0;
        return card with
        {
            Vendor = Registry.GetValue(AdapterKey, "ProviderName", null) as string ?? UnknownText,
            Name = Registry.GetValue(AdapterKey, "DriverDesc", null) as string ?? UnknownText,
            Megabytes = (int)(memoryBytes / BytesPerMegabyte),
        };
    }

    /// <summary>
    /// Prefixes cover the numbered variants, so "direct3d12" counts as Direct3D and "opengles2" as
    /// OpenGL.
    /// </summary>
    private static GraphicsApi ToGraphicsApi(string rendererName) => rendererName switch
    {
        "metal" => GraphicsApi.Metal,
        "vulkan" => GraphicsApi.Vulkan,
        _ when rendererName.StartsWith("direct3d", StringComparison.Ordinal) => GraphicsApi.Direct3D,
        _ when rendererName.StartsWith("opengl", StringComparison.Ordinal) => GraphicsApi.OpenGL,
        _ => GraphicsApi.Other,
    };

    private static GraphicsCard ReadOpenGlCard()
    {
        var getString = (delegate* unmanaged<uint, nint>)SDL_GL_GetProcAddress("glGetString"u8);
        var getInteger = (delegate* unmanaged<uint, int*, void>)SDL_GL_GetProcAddress("glGetIntegerv"u8);
        // Stays 0 when the driver lacks the extension, because the query is valid only with it.
        var videoMemoryKilobytes = 0;
        if (SDL_GL_ExtensionSupported("GL_NVX_gpu_memory_info"u8))
        {
            getInteger(GlTotalVideoMemoryKilobytes, &videoMemoryKilobytes);
        }

        return new GraphicsCard(
            ReadText(GlVendor),
            ReadText(GlRenderer),
            GraphicsApi.OpenGL,
            $"OpenGL {ReadText(GlVersion)}",
            videoMemoryKilobytes / KilobytesPerMegabyte);

        // A null pointer from OpenGL becomes the unknown text. The driver owns the string, so it
        // is copied and not freed.
        string ReadText(uint name) => Marshal.PtrToStringUTF8(getString(name)) ?? UnknownText;
    }
}
