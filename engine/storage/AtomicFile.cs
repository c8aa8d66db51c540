using System.Text;

namespace Nexo;

/// <summary>
/// Files that are read and replaced as a whole: whoever reads one sees the old content or the new one. What another program has open for a
/// moment is tried again. Any thread.
/// </summary>
public static class AtomicFile
{
    /// <summary>Brings a finished file into its place in one step.</summary>
    public static void Replace(string fresh, string path) => LockedFile.RetryWhileLocked(() => File.Move(fresh, path, overwrite: true));

    /// <summary>Opens a file for reading, in nobody's way.</summary>
    public static FileStream Open(string path) => LockedFile.RetryWhileLocked(() => OpenNow(path));

    public static string ReadText(string path)
    {
        using var reader = new StreamReader(Open(path), Encoding.UTF8);
        return reader.ReadToEnd();
    }

    public static byte[] ReadBytes(string path)
    {
        using var file = Open(path);
        return ReadAll(file);
    }

    /// <summary>For those who wait themselves when the file is in use.</summary>
    internal static byte[] ReadBytesNow(string path)
    {
        using var file = OpenNow(path);
        return ReadAll(file);
    }

    internal static FileStream OpenNow(string path) => new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);

    private static byte[] ReadAll(FileStream file)
    {
        var bytes = new MemoryStream((int)file.Length);
        file.CopyTo(bytes);
        return bytes.ToArray();
    }
}
