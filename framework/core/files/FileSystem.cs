/*
 * Wraps file and folder access. The ReadAll methods go through Read or ReadAsync, which turn a
 * missing file or an exception into null, and the WriteAll methods go through Write or WriteAsync,
 * which log a failure and return normally. An atomic write fills a temporary file in the target's
 * folder, flushes it to disk and then moves it over the target. Streams, deletions and size
 * queries let exceptions reach the caller.
 */
using System.Text;
using Nexo;
using Vrelworks.Framework.Logging;
using Disk = System.IO.File;

namespace Vrelworks.Framework.Core.File;

/// <summary>Reads and writes files on the device.</summary>
public class FileSystem : IFileSystem
{
    private static readonly Logger Logger = Logger.Factory.Create<FileSystem>();

    /// <summary>Writes content to the file at the given path.</summary>
    public delegate Task ContentAsyncWriteDelegate(string path);

    public bool EnsureDirectoryExists(string path)
    {
        if (ExistsAsDirectory(path))
        {
            return true;
        }

        // Checked outside the try block, so this exception reaches the caller, while a failure to
        // create the folder is logged and returned as false.
        if (Disk.Exists(path))
        {
            throw new IOException($"Path '{path}' is expected to be directory path but it is actually exists as file. Cannot be continue.");
        }

        try
        {
            Directory.CreateDirectory(path);
            return true;
        }
        catch (Exception e)
        {
            Logger.Error($"There is an exception occurred while creating the directory as '{path}' with message: '{e.Message}", e);
            return false;
        }
    }

    public bool ExistsAsFile(string path) => Disk.Exists(path);

    public bool ExistsAsDirectory(string path) => Directory.Exists(path);

    public string? ReadAllText(string path) => Read(path, "text", AtomicFile.ReadText);

    /// <summary>
    /// ToList runs inside Read, so errors while reading lines are also caught and the file is
    /// closed before the method returns.
    /// </summary>
    public List<string>? ReadAllLines(string path) => Read(path, "lines", static p => EnumerateLines(p).ToList());

    public byte[]? ReadAllBytes(string path) => Read(path, "bytes", AtomicFile.ReadBytes);

    /// <summary>
    /// Lines are read lazily. Read covers the opening of the file, but an error during enumeration
    /// reaches the code that enumerates.
    /// </summary>
    public IEnumerable<string>? ReadLines(string path, Encoding? encoding = null) =>
        Read(path, "enumarable", p => LockedFile.RetryWhileLocked(() => Disk.ReadLines(p, encoding ?? Encoding.UTF8)));

    public Task<string?> ReadAllTextAsync(string path) => ReadAsync(path, "text", static p => Task.Run(() => AtomicFile.ReadText(p)));

    public Task<List<string>?> ReadAllLinesAsync(string path) =>
        ReadAsync(path, "lines", static p => Task.Run(() => EnumerateLines(p).ToList()));

    public Task<byte[]?> ReadAllBytesAsync(string path) => ReadAsync(path, "bytes", static p => Task.Run(() => AtomicFile.ReadBytes(p)));

    /// <summary>
    /// The caller must dispose the stream. Unlike in the ReadAll methods, an error while opening is
    /// not caught.
    /// </summary>
    public Stream? CreateReadStream(string path) => ExistsAsFile(path) ? AtomicFile.Open(path) : null;

    /// <summary>
    /// OpenWrite does not truncate: writing 3 bytes to a file of 10 leaves the last 7 in place.
    /// </summary>
    public Stream CreateWriteStream(string path) => Disk.OpenWrite(path);

    public void WriteAllText(string path, string? text, bool useAtomic) => Write(path, useAtomic, p => Disk.WriteAllText(p, text));

    public void WriteAllLines(string path, List<string> lines, bool useAtomic) => WriteAllText(path, JoinLines(lines), useAtomic);

    public void WriteAllBytes(string path, byte[] bytes, bool useAtomic) => Write(path, useAtomic, p => Disk.WriteAllBytes(p, bytes));

    public Task WriteAllTextAsync(string path, string? text, bool useAtomic) =>
        WriteAsync(path, useAtomic, p => Disk.WriteAllTextAsync(p, text));

    public Task WriteAllLinesAsync(string path, List<string> lines, bool useAtomic) => WriteAllTextAsync(path, JoinLines(lines), useAtomic);

    public Task WriteAllBytesAsync(string path, byte[] bytes, bool useAtomic) =>
        WriteAsync(path, useAtomic, p => Disk.WriteAllBytesAsync(p, bytes));

    public long GetFileSize(string path) => ExistsAsFile(path) ? new FileInfo(path).Length : 0;

    public void DeleteFile(string path)
    {
        if (ExistsAsFile(path))
        {
            Disk.Delete(path);
        }
    }

    /// <summary>
    /// Deletes the contents but keeps the folder. False means that nothing was deleted, because the
    /// folder is missing or is the root of a drive.
    /// </summary>
    public bool EmptyFolder(string directoryPath)
    {
        if (!ExistsAsDirectory(directoryPath) || IsRootFolder(directoryPath))
        {
            Logger.Debug($"Cannot be empty the folder because it does not exists for path: '{directoryPath}'");
            return false;
        }

        var (files, folders) = DeleteContents(new DirectoryInfo(directoryPath));
        Logger.Debug("{0} file & {1} directories has been deleted on path: {2}", files, folders, directoryPath);
        return true;
    }

    public void DeleteFolder(string directoryPath)
    {
        // Directory.Delete without the recursive option needs an empty folder. A false result
        // skips missing folders and drive roots.
        if (EmptyFolder(directoryPath))
        {
            Directory.Delete(directoryPath);
            Logger.Debug($"Folder deletion completed: '{directoryPath}'");
        }
    }

    public bool DeleteIfCacheExpired(string filePath, uint ttlInSeconds) => DeleteIfCacheExpired(filePath, ttlInSeconds, Clock.UtcNow);

    public bool DeleteIfCacheExpired(string filePath, uint ttlInSeconds, DateTime utcNow)
    {
        if (!ExistsAsFile(filePath))
        {
            return false;
        }

        var ageInSeconds = (utcNow - Disk.GetLastWriteTimeUtc(filePath)).TotalSeconds;
        // A file expires strictly after its TTL: with 60 seconds, an age of 60 keeps it and 60.5
        // deletes it. A write time in the future gives a negative age, which also keeps it.
        if (ageInSeconds <= ttlInSeconds)
        {
            Logger.Debug("File Cache is not deleted: '{0}', TTL={1}, Since Last Write={2}", filePath, ttlInSeconds, ageInSeconds);
            return false;
        }

        DeleteFile(filePath);
        Logger.Debug("File Cache deleted due to expiration: '{0}', TTL={1}, Since Last Write={2}", filePath, ttlInSeconds, ageInSeconds);
        return true;
    }

    /// <summary>Returns whether a folder is the root of a drive, either directly or through a link.</summary>
    internal static bool IsRootFolder(string folder)
    {
        // On Windows, resolving the link target of a root folder fails.
        var directory = new DirectoryInfo(folder);
        // Parent is null for a root. ResolveLinkTarget returns null for a folder that is not a
        // link, so the pattern fails and the result is false.
        return directory.Parent == null || directory.ResolveLinkTarget(returnFinalTarget: true) is DirectoryInfo { Parent: null };
    }

    /// <summary>Replaces a file with a finished temporary file atomically, after flushing the temporary file to disk.</summary>
    internal static void Replace(string temporaryPath, string path)
    {
        // Without the flush, a power failure after the move could leave the final name on a file
        // whose content never reached the disk.
        FlushToDisk(temporaryPath);
        AtomicFile.Replace(temporaryPath, path);
    }

    internal static void FlushToDisk(string path)
    {
        // FileMode.Open fails on a missing file rather than creating an empty one. The sharing
        // flags let other handles read, write or delete the file meanwhile.
        using var stream = LockedFile.RetryWhileLocked(() =>
            new FileStream(path, FileMode.Open, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete));
        DiskFlush.Flush(stream.SafeFileHandle);
    }

    /// <summary>
    /// As an iterator, this opens the file when enumeration begins, so callers must enumerate it
    /// inside their error handling.
    /// </summary>
    private static IEnumerable<string> EnumerateLines(string path)
    {
        using var reader = new StreamReader(AtomicFile.Open(path), Encoding.UTF8);
        while (reader.ReadLine() is { } line)
        {
            yield return line;
        }
    }

    private static T? Read<T>(string path, string contentName, Func<string, T> readContent)
        where T : class
    {
        try
        {
            return Disk.Exists(path) ? readContent(path) : null;
        }
        catch (Exception e)
        {
            Logger.Error($"There is an exception while reading file as {contentName}: {e.Message}", e);
            return null;
        }
    }

    private static async Task<T?> ReadAsync<T>(string path, string contentName, Func<string, Task<T>> readContentAsync)
        where T : class
    {
        try
        {
            // Awaited here, because returning the task would let its exceptions escape the catch
            // block.
            return Disk.Exists(path) ? await readContentAsync(path).ConfigureAwait(false) : null;
        }
        catch (Exception e)
        {
            Logger.Error($"There is an exception while reading file as async {contentName}: {e.Message}", e);
            return null;
        }
    }

    /// <summary>
    /// Ends the last line with a line feed too: "a", "b" becomes "a\nb\n", and an empty list
    /// becomes an empty string.
    /// </summary>
    private static string JoinLines(List<string> lines) => string.Concat(lines.Select(static line => line + "\n"));

    /// <summary>
    /// A direct write that fails midway can leave the target incomplete. With useAtomic, the
    /// partial content is in the temporary file, which is then deleted.
    /// </summary>
    private static void Write(string path, bool useAtomic, Action<string> writeContent)
    {
        var writtenPath = useAtomic ? CreateTemporaryPath(path) : path;
        try
        {
            writeContent(writtenPath);
            if (useAtomic)
            {
                ReplaceWithTemporaryFile(writtenPath, path);
            }
        }
        catch (Exception e)
        {
            Logger.Error($"Write failed with an exception: '{e.Message}'", e);
            if (useAtomic)
            {
                DeleteTemporaryFile(writtenPath);
            }
        }
    }

    private static async Task WriteAsync(string path, bool useAtomic, ContentAsyncWriteDelegate writeContentAsync)
    {
        var writtenPath = useAtomic ? CreateTemporaryPath(path) : path;
        try
        {
            await writeContentAsync(writtenPath).ConfigureAwait(false);
            if (useAtomic)
            {
                ReplaceWithTemporaryFile(writtenPath, path);
            }
        }
        catch (Exception e)
        {
            Logger.Error($"Write async failed with an exception: '{e.Message}'", e);
            if (useAtomic)
            {
                DeleteTemporaryFile(writtenPath);
            }
        }
    }

    /// <summary>
    /// Returns a unique path in the folder of the given file, because only a file in the same folder can replace the given file atomically.
    /// The name is shortened to stay within the limit of the file system.
    /// </summary>
    private static string CreateTemporaryPath(string path)
    {
        const int MaxNameLength = 60;
        var name = Path.GetFileName(path);
        var shortName = name[..Math.Min(name.Length, MaxNameLength)];
        // The original name is cut to 60 characters, so a longer one gives 60 + 1 + 32 + 4 = 97
        // characters. The GUID keeps parallel writes to one file apart.
        return Path.Combine(Path.GetDirectoryName(path) ?? "", $"{shortName}.{Guid.NewGuid():N}.tmp");
    }

    /// <summary>
    /// Catches its own exceptions, so after a failed replacement the error is logged, the temporary
    /// file is deleted and the calling write method sees no error.
    /// </summary>
    private static void ReplaceWithTemporaryFile(string temporaryPath, string path)
    {
        Logger.Debug($"Copying tmp file to actual path for atomic save. Tmp='{temporaryPath}', Actual='{path}'");
        try
        {
            Replace(temporaryPath, path);
        }
        catch (Exception e)
        {
            Logger.Error($"There is an exception occurred while copying tmp file to actual path: '{temporaryPath}', '{e.Message}'", e);
            DeleteTemporaryFile(temporaryPath);
        }
    }

    private static void DeleteTemporaryFile(string temporaryPath)
    {
        if (!Disk.Exists(temporaryPath))
        {
            return;
        }

        // A failed cleanup is logged and not thrown, since this runs inside catch blocks whose
        // methods report failures through the log.
        try
        {
            Disk.Delete(temporaryPath);
        }
        catch (Exception e)
        {
            Logger.Error("Tmp file cannot be deleted after failed attempt copy to actual path: " + e.Message, e);
        }
    }

    /// <summary>
    /// Deletes depth first and counts what was removed: two files and a subfolder holding one file
    /// give (3, 1).
    /// </summary>
    private static (int Files, int Folders) DeleteContents(DirectoryInfo folder)
    {
        var fileCount = 0;
        var folderCount = 0;
        foreach (var entry in folder.GetFileSystemInfos())
        {
            if (entry is not DirectoryInfo subfolder)
            {
                entry.Delete();
                fileCount++;
                continue;
            }

            // A link is removed without entering it, because recursion would delete the contents
            // of its target, which may lie outside this folder.
            var isLink = subfolder.LinkTarget != null;
            if (!isLink)
            {
                var deletedCounts = DeleteContents(subfolder);
                fileCount += deletedCounts.Files;
                folderCount += deletedCounts.Folders;
            }

            // Delete without the recursive option requires an empty folder, so this must follow
            // the recursion.
            subfolder.Delete();
            folderCount++;
        }

        return (fileCount, folderCount);
    }
}
