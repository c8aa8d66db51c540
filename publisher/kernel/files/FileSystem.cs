/*
 * Implements IFileSystem by forwarding to System.IO, with locking and profiling added around the
 * calls that need them. Opening, writing, moving and deleting files goes through LockedFile, and
 * whole-file reads of text or bytes go through AtomicFile. Directory operations, existence checks
 * and Size go straight to the disk without a retry. Reads and writes of whole files also report
 * their size to StorageProfiler, while data passed through an open stream is not reported here.
 * The aliases DiskDirectory and DiskFile are needed because the properties Directory and File hide
 * the System.IO classes of the same names.
 */
using Nexo;
using Quenza.Core.Util.Storage.Profiling;
using DiskDirectory = System.IO.Directory;
using DiskFile = System.IO.File;

namespace Quenza.Core.Util;

/// <summary>Accesses files on disk. If another program has locked a file, the operation is retried for a short time.</summary>
public sealed class FileSystem : IFileSystem
{
    public IFileSystemDirectory Directory { get; } = new FileSystemDirectory();

    public IFileSystemFile File { get; } = new FileSystemFile();

    /// <summary>
    /// Only the opening is retried, not later reads and writes on the stream. Without explicit
    /// arguments, .NET lets other handles read the file but not write to it.
    /// </summary>
    public IFileStreamWrapper FileStream(string path, FileMode mode) =>
        new FileStreamInSystem(LockedFile.RetryWhileLocked(() => new FileStream(path, mode)));

    public IFileStreamWrapper FileStream(string path, FileMode mode, FileAccess access, FileShare share) =>
        new FileStreamInSystem(LockedFile.RetryWhileLocked(() => new FileStream(path, mode, access, share)));

    public sealed class FileSystemDirectory : IFileSystemDirectory
    {
        public string[] GetDirectories(string path) => DiskDirectory.GetDirectories(path);

        public string[] GetFiles(string path) => DiskDirectory.GetFiles(path);

        public void CreateDirectory(string path) => DiskDirectory.CreateDirectory(path);

        public bool Exists(string path) => DiskDirectory.Exists(path);

        public void Delete(string path) => DiskDirectory.Delete(path);

        public void Delete(string path, bool recursive) => DiskDirectory.Delete(path, recursive);

        public void Move(string sourceDirName, string destDirName) => DiskDirectory.Move(sourceDirName, destDirName);
    }

    public sealed class FileSystemFile : IFileSystemFile
    {
        /// <summary>
        /// The transfer is registered after the write, so a write that throws is not counted.
        /// </summary>
        public void WriteAllText(string path, string contents)
        {
            LockedFile.RetryWhileLocked(() => DiskFile.WriteAllText(path, contents));
            StorageProfiler.RegisterStorageOutputTransfer(path, GetSizeInBytes(contents));
        }

        /// <summary>
        /// FileUtil does both the retry and the profiling, so registering the transfer here would
        /// count it twice.
        /// </summary>
        public void WriteAllBytes(string path, byte[] bytes) => FileUtil.WriteAllBytes(path, bytes);

        public string ReadAllText(string path)
        {
            var text = AtomicFile.ReadText(path);
            StorageProfiler.RegisterStorageInputTransfer(path, GetSizeInBytes(text));
            return text;
        }

        public string[] ReadAllLines(string path)
        {
            var lines = LockedFile.RetryWhileLocked(() => DiskFile.ReadAllLines(path));
            StorageProfiler.RegisterStorageInputTransfer(path, GetSizeInBytes(lines));
            return lines;
        }

        public byte[] ReadAllBytes(string path) => FileUtil.ReadAllBytes(path);

        public bool Exists(string path) => DiskFile.Exists(path);

        /// <summary>
        /// Throws if the destination exists, since File.Move without an overwrite argument does not
        /// replace files.
        /// </summary>
        public void Move(string sourceFileName, string destFileName) =>
            LockedFile.RetryWhileLocked(() => DiskFile.Move(sourceFileName, destFileName));

        public void Delete(string path) => LockedFile.RetryWhileLocked(() => DiskFile.Delete(path));

        public void SetAttributes(string path, FileAttributes fileAttributes) =>
            LockedFile.RetryWhileLocked(() => DiskFile.SetAttributes(path, fileAttributes));

        /// <summary>Returns the size of a file in bytes, or 0 if the size cannot be determined.</summary>
        public long Size(string path)
        {
            try
            {
                // Length throws for a missing file, which the catch block turns into 0, so callers
                // cannot tell a missing file from an empty one.
                return new FileInfo(path).Length;
            }
            catch (Exception)
            {
                return 0;
            }
        }

        /// <summary>
        /// Counts two bytes per char, the size of the text in memory: the lines "ab" and "c" give
        /// 6. Line breaks removed by ReadAllLines are not included. The sum uses long to avoid
        /// overflowing an int, and is skipped while profiling is off.
        /// </summary>
        private static ulong GetSizeInBytes(params string[] texts) =>
            StorageProfiler.IsEnabled ? sizeof(char) * (ulong)texts.Sum(static text => (long)text.Length) : 0;
    }
}

/// <summary>An open file on disk.</summary>
public sealed class FileStreamInSystem(FileStream fileStream) : IFileStreamWrapper
{
    public Stream Stream => fileStream;

    public void Flush(bool toDisk) => fileStream.Flush(toDisk);

    public void Dispose() => fileStream.Dispose();
}
