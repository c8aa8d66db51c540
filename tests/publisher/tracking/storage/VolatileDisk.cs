using Quenza.Core.Util;

namespace Publisher.Tests.Tracking.Storage;

/// <summary>A simulated disk that loses all data that was not flushed when its power fails.</summary>
internal sealed class VolatileDisk : IFileSystem
{
    private readonly FileSystem _disk = new();
    private readonly Dictionary<string, long> _flushedLengths = [];
    private readonly List<IFileStreamWrapper> _openFiles = [];

    /// <summary>The number of flushes to the disk.</summary>
    public int FlushCount { get; private set; }

    public IFileSystemDirectory Directory => _disk.Directory;

    public IFileSystemFile File => _disk.File;

    public IFileStreamWrapper FileStream(string path, FileMode mode) => new OpenFile(this, path, _disk.FileStream(path, mode));

    public IFileStreamWrapper FileStream(string path, FileMode mode, FileAccess access, FileShare share) =>
        new OpenFile(this, path, _disk.FileStream(path, mode, access, share));

    /// <summary>Closes all open files, and truncates each file to the length that it had when it was last flushed.</summary>
    public void CutPower()
    {
        _openFiles.ForEach(static file => file.Dispose());
        foreach (var (path, flushedLength) in _flushedLengths.Where(static entry => System.IO.File.Exists(entry.Key)))
        {
            using var file = System.IO.File.OpenWrite(path);
            file.SetLength(flushedLength);
        }
    }

    private sealed class OpenFile : IFileStreamWrapper
    {
        private readonly VolatileDisk _owner;
        private readonly string _path;
        private readonly IFileStreamWrapper _file;

        public OpenFile(VolatileDisk owner, string path, IFileStreamWrapper file)
        {
            _owner = owner;
            _path = path;
            _file = file;
            owner._flushedLengths.TryAdd(path, file.Stream.Length);
            owner._openFiles.Add(file);
        }

        public Stream Stream => _file.Stream;

        public void Flush(bool toDisk)
        {
            _file.Flush(toDisk);
            if (toDisk)
            {
                _owner._flushedLengths[_path] = Stream.Length;
                _owner.FlushCount++;
            }
        }

        public void Dispose() => _file.Dispose();
    }
}
