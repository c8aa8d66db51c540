namespace Quenza.Core.Util;

/// <summary>The files of a publisher package: on the disk, or in memory. Used by one thread at a time.</summary>
public interface IFileSystem
{
    IFileSystemDirectory Directory { get; }

    IFileSystemFile File { get; }

    IFileStreamWrapper FileStream(string path, FileMode mode);

    IFileStreamWrapper FileStream(string path, FileMode mode, FileAccess access, FileShare share);
}

public interface IFileSystemDirectory
{
    /// <summary>The directories directly below, each as the given path and its name.</summary>
    string[] GetDirectories(string path);

    /// <summary>The paths of the files directly below.</summary>
    string[] GetFiles(string path);

    /// <summary>Creates it with all that is missing above it.</summary>
    void CreateDirectory(string path);

    bool Exists(string path);

    /// <summary>Deletes an empty directory.</summary>
    void Delete(string path);

    void Delete(string path, bool recursive);

    void Move(string sourceDirName, string destDirName);
}

/// <summary>Whole files; text is UTF-8.</summary>
public interface IFileSystemFile
{
    void WriteAllText(string path, string contents);

    void WriteAllBytes(string path, byte[] bytes);

    string ReadAllText(string path);

    string[] ReadAllLines(string path);

    byte[] ReadAllBytes(string path);

    bool Exists(string path);

    void Move(string sourceFileName, string destFileName);

    /// <summary>Deletes it; a missing file is no error.</summary>
    void Delete(string path);

    void SetAttributes(string path, FileAttributes fileAttributes);

    /// <summary>In bytes.</summary>
    long Size(string path);
}

/// <summary>An open file; disposing it closes its stream.</summary>
public interface IFileStreamWrapper : IDisposable
{
    Stream Stream { get; }

    /// <param name="toDisk">Whether the bytes must have reached the disk itself.</param>
    void Flush(bool toDisk);
}
