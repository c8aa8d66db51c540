using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Nexo;

/// <summary>Brings a written file to the disk. On Unix the class library does so too, but keeps to itself when the disk refuses.</summary>
public static partial class DiskFlush
{
    private const int Interrupted = 4;
    private const int NothingToFlush = 22;

    /// <summary>Returns when the disk has everything written so far.</summary>
    /// <exception cref="IOException">The disk refuses.</exception>
    public static void Demand(SafeFileHandle file)
    {
        if (!OperatingSystem.IsWindows())
        {
            DemandOnUnix(file);
        }

        // On a Mac this also empties the cache of the disk itself.
        if (!OperatingSystem.IsLinux())
        {
            RandomAccess.FlushToDisk(file);
        }
    }

    private static void DemandOnUnix(SafeFileHandle file)
    {
        while (FSync(file) != 0)
        {
            var error = Marshal.GetLastPInvokeError();
            if (error == NothingToFlush)
            {
                return;
            }

            if (error != Interrupted)
            {
                throw new IOException($"The disk does not keep what was written: {Marshal.GetPInvokeErrorMessage(error)}");
            }
        }
    }

    [LibraryImport("libc", EntryPoint = "fsync", SetLastError = true)]
    private static partial int FSync(SafeFileHandle file);
}
