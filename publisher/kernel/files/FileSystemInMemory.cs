namespace Quenza.Core.Util;

/// <summary>A file system that exists only in memory, for the lifetime of this object.</summary>
public sealed class FileSystemInMemory : IFileSystem
{
    /// <summary>The platform's directory separator.</summary>
    public static readonly string Separator = Path.DirectorySeparatorChar.ToString();

    // The error code that Windows uses for a full disk.
    private const int DiskFullErrorCode = 39;

    private readonly State _state;

    public FileSystemInMemory(State? state = null)
    {
        _state = state ?? new State();
        Directory = new FileSystemDirectoryInMemory(_state);
        File = new FileSystemFileInMemory(_state);
    }

    public IFileSystemDirectory Directory { get; }

    public IFileSystemFile File { get; }

    /// <summary>Whether to simulate a full disk, to which only empty files can be written.</summary>
    public bool StorageIsFull
    {
        get => _state.StorageIsFull;
        set => _state.StorageIsFull = value;
    }

    public IFileStreamWrapper FileStream(string path, FileMode mode) => new FileStreamInMemory(path, mode, this);

    public IFileStreamWrapper FileStream(string path, FileMode mode, FileAccess access, FileShare share) => FileStream(path, mode);

    internal static IOException CreateDiskFullException() => new("Disk Full", DiskFullErrorCode);

    /// <summary>A directory, whose subdirectories and files are stored by name.</summary>
    public sealed class Folder
    {
        public Dictionary<string, Folder> Subfolders { get; } = [];

        public Dictionary<string, byte[]> Files { get; } = [];

        public bool IsEmpty => Subfolders.Count == 0 && Files.Count == 0;
    }

    /// <summary>The directory tree, and the current directory for resolving relative paths.</summary>
    public sealed class State(Folder? root = null, string? cwd = null)
    {
        private static readonly char[] Separators = [Path.DirectorySeparatorChar, Path.AltDirectorySeparatorChar];
        private readonly Folder _root = root ?? new Folder();
        private readonly string _currentDirectory = cwd ?? Separator;

        public bool StorageIsFull { get; set; }

        public string Absolute(string path) =>
            path.StartsWith(Separator, StringComparison.Ordinal) ? path : Path.Combine(_currentDirectory, path);

        public string[] SplitPath(string path) => Absolute(path).Split(Separators, StringSplitOptions.RemoveEmptyEntries);

        /// <summary>Returns the directory at a path, or null if it does not exist and <paramref name="create"/> is false.</summary>
        public Folder? GetDirectory(string path, bool create = false) => FindFolder(SplitPath(path), create);

        /// <summary>Returns the parent directory of a file or directory, and its name within the parent directory.</summary>
        /// <returns>The parent is null if it does not exist or if the path is the root.</returns>
        public (Folder? Parent, string Name) FindParent(string path)
        {
            var parts = SplitPath(path);
            if (parts.Length == 0)
            {
                return (null, "");
            }

            var parent = FindFolder(parts[..^1], createsMissingFolders: false);
            return (parent, parts[^1]);
        }

        private Folder? FindFolder(string[] parts, bool createsMissingFolders)
        {
            var folder = _root;
            foreach (var part in parts)
            {
                if (folder.Files.ContainsKey(part))
                {
                    throw new IOException("The directory specified by path is a file");
                }

                if (!folder.Subfolders.TryGetValue(part, out var subfolder))
                {
                    if (!createsMissingFolders)
                    {
                        return null;
                    }

                    subfolder = new Folder();
                    folder.Subfolders[part] = subfolder;
                }

                folder = subfolder;
            }

            return folder;
        }
    }
}
