namespace Quenza.Core.Util;

/// <summary>An open file in a <see cref="FileSystemInMemory"/>. Written data reaches the file when the stream is disposed.</summary>
public sealed class FileStreamInMemory(string path, FileMode mode, FileSystemInMemory fileSystem) : IFileStreamWrapper
{
    private readonly MemoryStream _memoryStream = Open(path, mode, fileSystem);

    public Stream Stream => _memoryStream;

    public void Flush(bool toDisk) => _memoryStream.Flush();

    public void Dispose() => _memoryStream.Dispose();

    private static MemoryStream Open(string path, FileMode mode, FileSystemInMemory fileSystem)
    {
        var file = fileSystem.File;
        if (mode == FileMode.Open)
        {
            return new MemoryStream(file.ReadAllBytes(path), writable: false);
        }

        if (mode is not (FileMode.Create or FileMode.CreateNew))
        {
            throw new NotImplementedException($"Files in memory cannot be opened with the mode {mode}.");
        }

        if (mode == FileMode.CreateNew || !file.Exists(path))
        {
            file.WriteAllBytes(path, []);
        }

        // The new content replaces the old one when the stream is closed.
        return new OnDisposeStream(
            stream => file.WriteAllBytes(path, stream.ToArray()),
            () =>
            {
                if (fileSystem.StorageIsFull)
                {
                    throw FileSystemInMemory.CreateDiskFullException();
                }
            });
    }
}

/// <summary>A memory stream that calls one action on every flush, and another action once when it is disposed.</summary>
public sealed class OnDisposeStream(Action<MemoryStream> actionDispose, Action actionFlush) : MemoryStream
{
    private bool _isDisposed;

    public override void Flush()
    {
        actionFlush();
        base.Flush();
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing && !_isDisposed)
        {
            _isDisposed = true;
            try
            {
                actionDispose(this);
            }
            finally
            {
                base.Dispose(disposing);
            }
        }
    }
}
