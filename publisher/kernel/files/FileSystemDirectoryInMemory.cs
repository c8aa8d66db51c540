namespace Quenza.Core.Util;

/// <summary>The directories of a <see cref="FileSystemInMemory"/>.</summary>
public sealed class FileSystemDirectoryInMemory(FileSystemInMemory.State state) : IFileSystemDirectory
{
    public string[] GetDirectories(string path) => [.. Existing(path).Folders.Keys.Select(name => Path.Combine(path, name))];

    public string[] GetFiles(string path) => [.. Existing(path).Files.Keys.Select(name => Path.Combine(state.Absolute(path), name))];

    public void CreateDirectory(string path) => state.GetDirectory(path, true);

    public bool Exists(string path) => state.GetDirectory(path) != null;

    public void Delete(string path) => Delete(path, false);

    public void Delete(string path, bool recursive)
    {
        var (parent, name) = state.Locate(path);
        if (parent?.Files.ContainsKey(name) == true)
        {
            throw new IOException("A file with the same name and location specified by path exists.");
        }

        if (parent == null || !parent.Folders.TryGetValue(name, out var folder))
        {
            throw new DirectoryNotFoundException();
        }

        if (!recursive && !folder.IsEmpty)
        {
            throw new IOException("The directory specified by path is not empty.");
        }

        parent.Folders.Remove(name);
    }

    public void Move(string sourceDirName, string destDirName)
    {
        var moved = state.GetDirectory(sourceDirName) ?? throw new DirectoryNotFoundException(
            "The path specified by sourceDirName is invalid (for example, it is on an unmapped drive).");
        var (parent, name) = state.Locate(destDirName);
        if (parent == null)
        {
            throw state.GetDirectory(destDirName) == null ? new DirectoryNotFoundException() : AlreadyExists();
        }

        if (parent.Folders.ContainsKey(name) || parent.Files.ContainsKey(name))
        {
            throw AlreadyExists();
        }

        var source = state.PartsOf(sourceDirName);
        if (state.PartsOf(destDirName).Take(source.Length).SequenceEqual(source))
        {
            throw new IOException("A directory cannot be moved into itself.");
        }

        parent.Folders[name] = moved;
        Delete(sourceDirName, true);
    }

    private static IOException AlreadyExists() => new("destDirName already exists. See the Note in the Remarks section.");

    private FileSystemInMemory.Folder Existing(string path) => state.GetDirectory(path) ?? throw new DirectoryNotFoundException(
        "The specified path is not found or is invalid (for example, it is on an unmapped drive).");
}
