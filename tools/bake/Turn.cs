namespace Bake;

/// <summary>
/// A lock file beside a baked file or folder, which prevents simultaneous builds from writing to it at the same time. The operating system
/// releases the lock when the process ends, even after a crash.
/// </summary>
internal static class Turn
{
    private static readonly TimeSpan Rest = TimeSpan.FromMilliseconds(50);

    /// <summary>Waits for the lock. Dispose the returned object to release it.</summary>
    public static IDisposable Await(string target)
    {
        var path = Path.TrimEndingDirectorySeparator(Path.GetFullPath(target)) + ".lock";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        while (true)
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, 1);
            }
            catch (IOException e) when (IsTaken(e.HResult))
            {
                Thread.Sleep(Rest);
            }
        }
    }

    private static bool IsTaken(int code)
    {
        const int Windows = unchecked((int)0x80070020);
        const int Linux = 11;
        const int Mac = 35;
        return code is Windows or Linux or Mac;
    }
}
