namespace Bake;

/// <summary>Prevents simultaneous builds from writing to the same baked file or folder, with a lock file next to it.</summary>
/// <remarks>The operating system releases the lock when the process ends, even after a crash.</remarks>
internal static class BuildLock
{
    private static readonly TimeSpan RetryInterval = TimeSpan.FromMilliseconds(50);

    /// <summary>
    /// Waits until no other process is writing to the given file or folder, and locks it. Dispose the returned object to release the lock.
    /// </summary>
    public static IDisposable Acquire(string target)
    {
        var path = Path.TrimEndingDirectorySeparator(Path.GetFullPath(target)) + ".lock";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        while (true)
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, bufferSize: 1);
            }
            catch (IOException e) when (IsLockedByOtherProcess(e.HResult))
            {
                Thread.Sleep(RetryInterval);
            }
        }
    }

    private static bool IsLockedByOtherProcess(int errorCode)
    {
        const int WindowsSharingViolation = unchecked((int)0x80070020);
        const int LinuxWouldBlock = 11;
        const int MacWouldBlock = 35;
        return errorCode is WindowsSharingViolation or LinuxWouldBlock or MacWouldBlock;
    }
}
