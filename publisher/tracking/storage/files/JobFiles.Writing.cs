using System.Buffers;
using System.Globalization;
using System.Text;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Core.Util.Storage.Profiling;

namespace Quenza.Qdk.Services.Common;

/// <summary>The file that takes new lines.</summary>
internal sealed partial class JobFiles
{
    // Few enough that what is left of a file is quickly moved on.
    private const int MaxLines = 1000;

    private JobFile? _current;
    private IFileStreamWrapper? _stream;
    private bool _isBlocked;

    /// <summary>Adds lines; each replaces an earlier line of the same job. Tells how many found room, and why no more did.</summary>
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

    /// <summary>Begins a file before there is anything to write, and tells why that is not possible.</summary>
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

    /// <summary>Writes again after a failure: by now the disk may have room.</summary>
    public void Unblock() => _isBlocked = false;

    /// <summary>Brings what was written to the disk itself.</summary>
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

    /// <summary>Lets what is written next begin a file, and gives its number or a smaller one that no file has.</summary>
    public int BeginNext()
    {
        if (_current is { Lines.Count: 0 } empty)
        {
            return NumberOf(empty.Path);
        }

        Release();
        return _nextNumber;
    }

    /// <summary>Ends the current file, and deletes it when nothing was written to it.</summary>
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

    /// <summary>Ends a file after its last whole line, and gives its length then.</summary>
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
            // A full disk refuses again what it has refused before.
            Log<FileJobStorageLog>.Trace(e, "Closing failed.");
        }
    }
}
