using System.Buffers;
using System.Globalization;
using System.Text;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Core.Util.Storage.Profiling;

namespace Quenza.Qdk.Services.Common;

/// <content>Writes lines to the current file.</content>
internal sealed partial class JobFiles
{
    // Small enough that the remaining lines of a file can be moved to another file quickly.
    private const int MaxLines = 1000;

    private JobFile? _current;
    private IFileStreamWrapper? _stream;
    private bool _isBlocked;

    /// <summary>Appends lines. Each line replaces the earlier line of the same job.</summary>
    /// <returns>The number of lines that were written, and the exception that prevented more, or null.</returns>
    public (int Written, Exception? Failure) Write(IReadOnlyList<JobLine> lines)
    {
        var written = 0;
        try
        {
            while (written < lines.Count && !_isBlocked)
            {
                var file = _current ?? Open();
                Append(file, lines, ref written, Math.Min(lines.Count, written + MaxLines - file.Lines.Count));
                if (file.Lines.Count >= MaxLines)
                {
                    Flush();
                    Release();
                }
            }

            return (written, null);
        }
        catch (Exception e)
        {
            _isBlocked = true;
            return (written, e);
        }
    }

    /// <summary>Opens a file in advance. Returns the exception if this fails, or null.</summary>
    public Exception? Prepare()
    {
        try
        {
            _current ??= Open();
            return null;
        }
        catch (Exception e)
        {
            _isBlocked = true;
            return e;
        }
    }

    /// <summary>Allows writing again after a failure, because the disk may have space again.</summary>
    public void Unblock() => _isBlocked = false;

    /// <summary>Flushes everything that was written to the physical disk.</summary>
    public void Flush(string failure = "Error while closing stream.")
    {
        try
        {
            _stream?.Flush(true);
        }
        catch (Exception e)
        {
            Report(e, failure);
        }
    }

    /// <summary>Starts a new file for the next lines, and returns the lowest number that this file can have.</summary>
    public int BeginNext()
    {
        if (_current is { Lines.Count: 0 } empty)
        {
            return NumberOf(empty.Path);
        }

        Release();
        return _nextNumber;
    }

    /// <summary>Closes the current file, and deletes the file if it is empty.</summary>
    public void Close()
    {
        Flush();
        if (_current is { Lines.Count: 0 } empty)
        {
            Log<FileJobStorageLog>.Trace("Deleting empty file {0}", empty.Path);
            Delete(empty);
        }
        else if (_current != null)
        {
            Log<FileJobStorageLog>.Trace("Closing stream {0}", _current.Path);
        }

        Release();
    }

    private JobFile Open()
    {
        string path;
        do
        {
            path = Path.Combine(folder, string.Create(CultureInfo.InvariantCulture, $"{stem}{_nextNumber++}.txt"));
        }
        while (fileSystem.File.Exists(path));

        Log<FileJobStorageLog>.Trace("Open file {0}", path);
        fileSystem.Directory.CreateDirectory(folder);
        _stream = fileSystem.FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None);
        return _current = new JobFile(path);
    }

    private void Append(JobFile file, IReadOnlyList<JobLine> lines, ref int next, int end)
    {
        var ends = new long[end - next];
        var length = 0;
        for (var i = 0; i < ends.Length; i++)
        {
            length += Encoding.UTF8.GetByteCount(lines[next + i].Text) + 1;
            ends[i] = file.Size + length;
        }

        var bytes = ArrayPool<byte>.Shared.Rent(length);
        try
        {
            var filled = 0;
            for (var i = 0; i < ends.Length; i++)
            {
                filled += Encoding.UTF8.GetBytes(lines[next + i].Text, bytes.AsSpan(filled));
                bytes[filled++] = (byte)'\n';
            }

            _stream!.Stream.Write(bytes, 0, length);
            _stream.Flush(false);
            Grow(file, length);
            StorageProfiler.RegisterStorageOutputTransfer(file.Path, (ulong)length);
        }
        catch (Exception)
        {
            Release();
            Grow(file, CutBack(file) - file.Size);
            throw;
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(bytes);
            foreach (var place in ends.TakeWhile(place => place <= file.Size))
            {
                Place(lines[next++].Stamp, file);
            }

            if (file.Needed == 0)
            {
                _untidy.Add(file);
            }
        }
    }

    /// <summary>Truncates a file after its last complete line, and returns the new length.</summary>
    private long CutBack(JobFile file)
    {
        try
        {
            using var opened = fileSystem.FileStream(file.Path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            var stream = opened.Stream;
            var length = stream.Length;
            for (var last = -1; length > 0 && last != '\n';)
            {
                stream.Position = length - 1;
                last = stream.ReadByte();
                length -= last == '\n' ? 0 : 1;
            }

            stream.SetLength(length);
            return length;
        }
        catch (Exception e)
        {
            Log<FileJobStorageLog>.Info(e, "Failed to end {0} after its last whole line.", file.Path);
            return file.Size;
        }
    }

    private void Release()
    {
        var stream = _stream;
        (_current, _stream) = (null, null);
        try
        {
            stream?.Dispose();
        }
        catch (Exception e)
        {
            // On a full disk, closing fails for the same reason as writing.
            Log<FileJobStorageLog>.Trace(e, "Closing failed.");
        }
    }
}
