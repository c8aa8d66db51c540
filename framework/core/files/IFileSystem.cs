using System.Text;

namespace Vrelworks.Framework.Core.File;

/// <summary>Reads and writes files and folders by their full path. Can be used from any thread.</summary>
/// <remarks>Reading a missing file returns null. Other errors while reading or writing a whole file are logged instead of thrown.</remarks>
public interface IFileSystem
{
    /// <summary>
    /// Creates a folder and its parents if necessary, and returns whether it exists. Throws if there is a file at the path.
    /// </summary>
    bool EnsureDirectoryExists(string path);

    bool ExistsAsFile(string path);

    bool ExistsAsDirectory(string path);

    string? ReadAllText(string path);

    List<string>? ReadAllLines(string path);

    byte[]? ReadAllBytes(string path);

    /// <summary>Reads the lines lazily, as they are enumerated.</summary>
    IEnumerable<string>? ReadLines(string path, Encoding? encoding = null);

    Task<string?> ReadAllTextAsync(string path);

    Task<List<string>?> ReadAllLinesAsync(string path);

    Task<byte[]?> ReadAllBytesAsync(string path);

    Stream? CreateReadStream(string path);

    /// <summary>Opens a file for writing from its start. The existing content is not truncated.</summary>
    Stream CreateWriteStream(string path);

    /// <summary>
    /// Writes a file. An atomic write replaces it in one step, so that readers never see an incomplete file, even after a crash.
    /// </summary>
    void WriteAllText(string path, string? text, bool useAtomic);

    void WriteAllLines(string path, List<string> lines, bool useAtomic);

    void WriteAllBytes(string path, byte[] bytes, bool useAtomic);

    Task WriteAllTextAsync(string path, string? text, bool useAtomic);

    Task WriteAllLinesAsync(string path, List<string> lines, bool useAtomic);

    Task WriteAllBytesAsync(string path, byte[] bytes, bool useAtomic);

    long GetFileSize(string path);

    void DeleteFile(string path);

    /// <summary>
    /// Deletes the contents of a folder but not the folder itself. Links are deleted, not followed. Returns false if the folder does not
    /// exist or is the root of a drive.
    /// </summary>
    bool EmptyFolder(string directoryPath);

    void DeleteFolder(string directoryPath);

    /// <summary>Deletes a file if the time since its last write exceeds the time to live. Returns whether the file was deleted.</summary>
    bool DeleteIfCacheExpired(string filePath, uint ttlInSeconds, DateTime utcNow);

    bool DeleteIfCacheExpired(string filePath, uint ttlInSeconds);
}
