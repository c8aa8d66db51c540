using System.Runtime.InteropServices;

namespace Orchado;

/// <summary>How the C library manages the memory of what is not ours, such as the textures of a software painter.</summary>
internal static partial class NativeMemory
{
    private const int LargestKeptBlock = -3;
    private const int OneMegabyte = 1 << 20;

    /// <summary>
    /// Lets large blocks go back to the system as soon as they are free. Left to itself, the library keeps them after the first one, between
    /// small ones that last, and the program grows with every picture that is seen for a while.
    /// </summary>
    public static void ReturnLargeBlocks()
    {
        if (OperatingSystem.IsLinux())
        {
            try
            {
                _ = SetOption(LargestKeptBlock, OneMegabyte);
            }
            catch (EntryPointNotFoundException)
            {
                // Other C libraries do so by themselves.
            }
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
