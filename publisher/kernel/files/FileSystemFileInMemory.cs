using System.Text;

namespace Quenza.Core.Util;

/// <summary>The files of a <see cref="FileSystemInMemory"/>.</summary>
public sealed class FileSystemFileInMemory(FileSystemInMemory.State state) : IFileSystemFile
{
    private const string PathIsDirectoryMessage = "path specified a directory.";

    public void WriteAllText(string path, string contents) => WriteAllBytes(path, Encoding.UTF8.GetBytes(contents));

    public void WriteAllBytes(string path, byte[] bytes)
    {
        if (bytes.Length > 0 && state.StorageIsFull)
        {
            throw FileSystemInMemory.CreateDiskFullException();
        }

        var (parent, name) = state.FindParent(path);
        if (parent == null)
        {
            throw new DirectoryNotFoundException();
        }

        if (parent.Subfolders.ContainsKey(name))
        {
            throw new UnauthorizedAccessException();
        }

        parent.Files[name] = [.. bytes];
    }

    public string ReadAllText(string path) => Encoding.UTF8.GetString(ReadAllBytes(path));

    /// <summary>Returns the non-empty lines of a file.</summary>
    /// <exception cref="NotImplementedException">
    /// The file contains more than one empty line. A line break at the end counts as an empty line.
    /// </exception>
    public string[] ReadAllLines(string path)
    {
        var allLines = ReadAllText(path).Split(Environment.NewLine);
        string[] lines = [.. allLines.Where(static line => line.Length > 0)];

        // A line break at the end of the file results in one empty line.
        var emptyLineCount = allLines.Length - lines.Length;
        if (emptyLineCount > 1)
        {
            throw new NotImplementedException($"Cannot read '{path}' by lines: files in memory may contain only one empty line.");
        }

        return lines;
    }

    /// <exception cref="DirectoryNotFoundException">The file or its folder does not exist.</exception>
    public byte[] ReadAllBytes(string path)
    {
        var (parent, name) = state.FindParent(path);
        if (parent?.Subfolders.ContainsKey(name) == true)
        {
            throw new UnauthorizedAccessException(PathIsDirectoryMessage);
        }

        if (parent == null || !parent.Files.TryGetValue(name, out var content))
        {
            throw new DirectoryNotFoundException();
        }

        return [.. content];
    }

    public bool Exists(string path)
    {
        try
        {
            var (parent, name) = state.FindParent(path);
            return parent?.Files.ContainsKey(name) == true;
        }
        catch (Exception)
        {
            // The path is invalid, or it contains a file in the place of a directory.
            return false;
        }
    }

    public void Move(string sourceFileName, string destFileName)
    {
        if (!Exists(sourceFileName))
        {
            throw new FileLoadException("sourceFileName was not found.");
        }

        if (Exists(destFileName))
        {
            throw new IOException("destFileName already exists.");
        }

        // Write the new file first, so that the old file is kept if writing fails.
        WriteAllBytes(destFileName, ReadAllBytes(sourceFileName));
        Delete(sourceFileName);
    }

    public void Delete(string path)
    {
        var (parent, name) = state.FindParent(path);
        if (parent == null)
        {
            throw new DirectoryNotFoundException();
        }

        if (parent.Subfolders.ContainsKey(name))
        {
            throw new UnauthorizedAccessException(PathIsDirectoryMessage);
        }

        parent.Files.Remove(name);
    }

    public void SetAttributes(string path, FileAttributes fileAttributes)
    {
        if (fileAttributes != FileAttributes.Normal)
        {
            throw new NotImplementedException($"Files in memory cannot have the attributes {fileAttributes}.");
        }
    }

    public long Size(string path) => ReadAllBytes(path).Length;
}
