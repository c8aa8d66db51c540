using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>Configures the memory allocator of the C library.</summary>
internal static partial class NativeMemory
{
    private const int MmapThresholdOption = -3;
    private const int OneMegabyte = 1 << 20;

    /// <summary>
    /// Configures the allocator to return large blocks, such as textures, to the system as soon as they are freed. By default, glibc keeps
    /// many of them, and memory use grows with every texture.
    /// </summary>
    public static void ReturnLargeBlocksToSystem()
    {
        if (!OperatingSystem.IsLinux())
        {
            return;
        }

        try
        {
            _ = SetOption(MmapThresholdOption, OneMegabyte);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries have no such option and return large blocks anyway.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
