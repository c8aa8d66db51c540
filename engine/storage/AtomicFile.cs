using System.Text;

namespace Nexo;

/// <summary>Reads and replaces whole files. Readers always see either the old or the new content. Can be called from any thread.</summary>
/// <remarks>Operations are retried for about a second if another program has the file open.</remarks>
public static class AtomicFile
{
    /// <summary>Atomically replaces a file with a new one, which must already be complete.</summary>
    public static void Replace(string newFile, string path) => LockedFile.RetryWhileLocked(() => File.Move(newFile, path, overwrite: true));

    /// <summary>Opens a file for reading. Other programs can still write, replace and delete the file.</summary>
    public static FileStream Open(string path) => LockedFile.RetryWhileLocked(() => OpenWithoutRetry(path));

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

    /// <summary>Reads a file without retrying, for callers that retry themselves.</summary>
    internal static byte[] ReadBytesWithoutRetry(string path)
    {
        using var file = OpenWithoutRetry(path);
        return ReadAll(file);
    }

    internal static FileStream OpenWithoutRetry(string path) =>
        new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);

    private static byte[] ReadAll(FileStream file)
    {
        var bytes = new MemoryStream((int)file.Length);
        file.CopyTo(bytes);
        return bytes.ToArray();
    }
}
