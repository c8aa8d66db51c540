using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Nexo;

/// <summary>Flushes files to disk and reports errors, which the .NET class library ignores on Unix.</summary>
public static partial class DiskFlush
{
    private const int Interrupted = 4;
    private const int NothingToFlush = 22;

    /// <summary>Waits until everything written to a file is on disk.</summary>
    /// <exception cref="IOException">The disk could not store the data.</exception>
    public static void Flush(SafeFileHandle file)
    {
        if (OperatingSystem.IsWindows())
        {
            RandomAccess.FlushToDisk(file);
            return;
        }

        FlushOnUnix(file);
        if (OperatingSystem.IsMacOS())
        {
            // On macOS, this call also flushes the cache of the disk itself.
            RandomAccess.FlushToDisk(file);
        }
    }

    private static void FlushOnUnix(SafeFileHandle file)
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
                throw new IOException($"The disk did not store the file: {Marshal.GetPInvokeErrorMessage(error)}");
            }
        }
    }

    [LibraryImport("libc", EntryPoint = "fsync", SetLastError = true)]
    private static partial int FSync(SafeFileHandle file);
}
