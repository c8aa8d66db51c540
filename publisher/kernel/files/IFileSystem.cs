namespace Quenza.Core.Util;

/// <summary>Accesses files on disk or in memory. Must be used by only one thread at a time.</summary>
public interface IFileSystem
{
    IFileSystemDirectory Directory { get; }

    IFileSystemFile File { get; }

    IFileStreamWrapper FileStream(string path, FileMode mode);

    IFileStreamWrapper FileStream(string path, FileMode mode, FileAccess access, FileShare share);
}

public interface IFileSystemDirectory
{
    /// <summary>Returns the paths of the direct subdirectories. Each path starts with the given path.</summary>
    string[] GetDirectories(string path);

    /// <summary>Returns the paths of the files in a directory, excluding subdirectories.</summary>
    string[] GetFiles(string path);

    /// <summary>Creates a directory and all missing parent directories.</summary>
    void CreateDirectory(string path);

    bool Exists(string path);

    /// <summary>Deletes an empty directory.</summary>
    void Delete(string path);

    void Delete(string path, bool recursive);

    void Move(string sourceDirName, string destDirName);
}

/// <summary>Reads and writes whole files. Text is encoded as UTF-8.</summary>
public interface IFileSystemFile
{
    void WriteAllText(string path, string contents);

    void WriteAllBytes(string path, byte[] bytes);

    string ReadAllText(string path);

    string[] ReadAllLines(string path);

    byte[] ReadAllBytes(string path);

    bool Exists(string path);

    void Move(string sourceFileName, string destFileName);

    /// <summary>Deletes a file. Does nothing if the file does not exist.</summary>
    void Delete(string path);

    void SetAttributes(string path, FileAttributes fileAttributes);

    /// <summary>Returns the size of a file in bytes.</summary>
    long Size(string path);
}

/// <summary>An open file. Disposing the object closes the stream.</summary>
public interface IFileStreamWrapper : IDisposable
{
    Stream Stream { get; }

    /// <param name="toDisk">Whether to also write the operating system's buffers to disk.</param>
    void Flush(bool toDisk);
}
