/*
 * Implements directory operations on the folder tree in State, which FileSystemInMemory shares
 * with the class for files, so changes made by one are visible to the other at once. Operations on
 * a folder's contents resolve the path with GetDirectory. Delete and Move use FindParent, because
 * a folder is stored as an entry in its parent and knows neither its own name nor its parent.
 */
namespace Quenza.Core.Util;

/// <summary>The directories of a <see cref="FileSystemInMemory"/>.</summary>
public sealed class FileSystemDirectoryInMemory(FileSystemInMemory.State state) : IFileSystemDirectory
{
    public string[] GetDirectories(string path) => [.. GetExistingDirectory(path).Subfolders.Keys.Select(name => Path.Combine(path, name))];

    /// <summary>
    /// Paths are made absolute here, whereas GetDirectories keeps the given form. With "/" as the
    /// current directory, "a" gives files such as "/a/f" but subdirectories such as "a/b".
    /// </summary>
    public string[] GetFiles(string path) =>
        [.. GetExistingDirectory(path).Files.Keys.Select(name => Path.Combine(state.Absolute(path), name))];

    public void CreateDirectory(string path) => state.GetDirectory(path, create: true);

    public bool Exists(string path) => state.GetDirectory(path) != null;

    public void Delete(string path) => Delete(path, recursive: false);

    public void Delete(string path, bool recursive)
    {
        var (parent, name) = state.FindParent(path);
        if (parent?.Files.ContainsKey(name) == true)
        {
            throw new IOException("A file with the same name and location specified by path exists.");
        }

        // The root has no parent, so trying to delete it also ends here.
        if (parent == null || !parent.Subfolders.TryGetValue(name, out var folder))
        {
            throw new DirectoryNotFoundException();
        }

        if (!recursive && !folder.IsEmpty)
        {
            throw new IOException("The directory specified by path is not empty.");
        }

        // Removing this one entry detaches the whole subtree.
        parent.Subfolders.Remove(name);
    }

    public void Move(string sourceDirName, string destDirName)
    {
        // All checks come before the first change, so a rejected move leaves the tree as it was.
        var sourceDirectory = state.GetDirectory(sourceDirName) ?? throw new DirectoryNotFoundException(
            "The path specified by sourceDirName is invalid (for example, it is on an unmapped drive).");
        var (destinationParent, destinationName) = state.FindParent(destDirName);
        if (destinationParent == null)
        {
            // Only the root directory exists without having a parent.
            throw state.GetDirectory(destDirName) == null ? new DirectoryNotFoundException() : CreateAlreadyExistsException();
        }

        if (destinationParent.Subfolders.ContainsKey(destinationName) || destinationParent.Files.ContainsKey(destinationName))
        {
            throw CreateAlreadyExistsException();
        }

        // Compares whole path parts, not characters: "/a" cannot move to "/a/b", but can move to
        // "/ab". Without this check, the folder would become its own descendant, cut off from the
        // root. Moving the root also fails here, as its empty list of parts matches the start of
        // any path.
        var sourceParts = state.SplitPath(sourceDirName);
        var isInsideSource = state.SplitPath(destDirName).Take(sourceParts.Length).SequenceEqual(sourceParts);
        if (isInsideSource)
        {
            throw new IOException("A directory cannot be moved into itself.");
        }

        // Links the same Folder object under its new name, so nothing is copied.
        destinationParent.Subfolders[destinationName] = sourceDirectory;

        // This removes only the entry in the old parent. The directory keeps its contents.
        Delete(sourceDirName, recursive: true);
    }

    private static IOException CreateAlreadyExistsException() => new("destDirName already exists. See the Note in the Remarks section.");

    private FileSystemInMemory.Folder GetExistingDirectory(string path) => state.GetDirectory(path) ?? throw new DirectoryNotFoundException(
        "The specified path is not found or is invalid (for example, it is on an unmapped drive).");
}
