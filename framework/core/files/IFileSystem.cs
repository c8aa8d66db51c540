using System.Text;

namespace Vrelworks.Framework.Core.File;

/// <summary>
/// Whole files and folders by full path. A missing file reads as null; other errors of whole reads and writes are logged, not raised.
/// May be used from any thread.
/// </summary>
public interface IFileSystem
{
    /// <summary>Creates the folder and its parents when missing; throws when a file stands in its place.</summary>
    bool EnsureDirectoryExists(string path);

    bool ExistsAsFile(string path);

    bool ExistsAsDirectory(string path);

    string? ReadAllText(string path);

    List<string>? ReadAllLines(string path);

    byte[]? ReadAllBytes(string path);

    /// <summary>Reads line by line while it is walked.</summary>
    IEnumerable<string>? ReadLines(string path, Encoding? encoding = null);

    Task<string?> ReadAllTextAsync(string path);

    Task<List<string>?> ReadAllLinesAsync(string path);

    Task<byte[]?> ReadAllBytesAsync(string path);

    Stream? CreateReadStream(string path);

    /// <summary>Opens the file at its start without shortening it.</summary>
    Stream CreateWriteStream(string path);

    /// <summary>Writes a file. An atomic write replaces it in one step, so a reader or a crash never meets half of it.</summary>
    void WriteAllText(string path, string? text, bool useAtomic);

    void WriteAllLines(string path, List<string> lines, bool useAtomic);

    void WriteAllBytes(string path, byte[] bytes, bool useAtomic);

    Task WriteAllTextAsync(string path, string? text, bool useAtomic);

    Task WriteAllLinesAsync(string path, List<string> lines, bool useAtomic);

    Task WriteAllBytesAsync(string path, byte[] bytes, bool useAtomic);

    long GetFileSize(string path);

    void DeleteFile(string path);

    /// <summary>Deletes everything in a folder but the folder; links are deleted, not followed.</summary>
    bool EmptyFolder(string directoryPath);

    void DeleteFolder(string directoryPath);

    /// <summary>Deletes a file whose last write lies longer ago than its time to live.</summary>
    bool DeleteIfCacheExpired(string filePath, uint ttlInSeconds, DateTime utcNow);

    bool DeleteIfCacheExpired(string filePath, uint ttlInSeconds);
}
