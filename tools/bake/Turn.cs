namespace Bake;

/// <summary>
/// The right to write a baked file or folder. Two builds at once have a baker each, and these take turns by a file beside what they write. The
/// system takes the turn back when a baker ends, however it ends.
/// </summary>
internal static class Turn
{
    private static readonly TimeSpan Rest = TimeSpan.FromMilliseconds(50);

    /// <summary>Waits for the turn, which lasts until it is disposed of.</summary>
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
