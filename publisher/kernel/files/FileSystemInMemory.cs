namespace Quenza.Core.Util;

/// <summary>A tree of files that lives as long as this object.</summary>
public sealed class FileSystemInMemory : IFileSystem
{
    /// <summary>Between the parts of a path.</summary>
    public static readonly string Separator = Path.DirectorySeparatorChar.ToString();

    // How the platform reports a full disk.
    private const int DiskFullCode = 39;

    private readonly State _state;

    public FileSystemInMemory(State? state = null)
    {
        _state = state ?? new State();
        Directory = new FileSystemDirectoryInMemory(_state);
        File = new FileSystemFileInMemory(_state);
    }

    public IFileSystemDirectory Directory { get; }

    public IFileSystemFile File { get; }

    /// <summary>Simulates a full disk: from now on only empty files can be written.</summary>
    public bool StorageIsFull
    {
        get => _state.StorageIsFull;
        set => _state.StorageIsFull = value;
    }

    public IFileStreamWrapper FileStream(string path, FileMode mode) => new FileStreamInMemory(path, mode, this);

    public IFileStreamWrapper FileStream(string path, FileMode mode, FileAccess access, FileShare share) => FileStream(path, mode);

    internal static IOException DiskFull() => new("Disk Full", DiskFullCode);

    /// <summary>A directory: what lies in it, by name.</summary>
    public sealed class Folder
    {
        public Dictionary<string, Folder> Folders { get; } = [];

        public Dictionary<string, byte[]> Files { get; } = [];

        public bool IsEmpty => Folders.Count == 0 && Files.Count == 0;
    }

    /// <summary>The tree, and the directory from which relative paths start.</summary>
    public sealed class State(Folder? root = null, string? cwd = null)
    {
        private static readonly char[] Separators = [Path.DirectorySeparatorChar, Path.AltDirectorySeparatorChar];
        private readonly Folder _root = root ?? new Folder();
        private readonly string _cwd = cwd ?? Separator;

        public bool StorageIsFull { get; set; }

        public string Absolute(string path) => path.StartsWith(Separator, StringComparison.Ordinal) ? path : Path.Combine(_cwd, path);

        public string[] PartsOf(string path) => Absolute(path).Split(Separators, StringSplitOptions.RemoveEmptyEntries);

        /// <summary>The directory at a path; none when a part of it is missing and not to be created.</summary>
        public Folder? GetDirectory(string path, bool create = false) => Walk(PartsOf(path), create);

        /// <summary>The directory that holds what a path names, and the name in it.</summary>
        public (Folder? Parent, string Name) Locate(string path)
        {
            var parts = PartsOf(path);
            return parts.Length == 0 ? (null, "") : (Walk(parts[..^1], false), parts[^1]);
        }

        private Folder? Walk(string[] parts, bool create)
        {
            var folder = _root;
            foreach (var part in parts)
            {
                if (folder.Files.ContainsKey(part))
                {
                    throw new IOException("The directory specified by path is a file");
                }

                if (!folder.Folders.TryGetValue(part, out var next))
                {
                    if (!create)
                    {
                        return null;
                    }

                    folder.Folders[part] = next = new Folder();
                }

                folder = next;
            }

            return folder;
        }
    }
}
