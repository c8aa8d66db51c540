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
    // Small enough that a file's remaining lines can be moved to another file quickly.
    private const int MaxLines = 1000;

    private JobFile? _currentFile;
    private IFileStreamWrapper? _currentStream;
    private bool _hasWriteFailed;

    /// <summary>Appends lines to the current file, and marks earlier lines for the same jobs as no longer needed.</summary>
    /// <remarks>After a failure, nothing is written until <see cref="ResetWriteFailure"/> is called.</remarks>
    /// <returns>The number of lines written, and the exception if writing has failed during this call.</returns>
    public (int WrittenCount, Exception? Exception) Write(IReadOnlyList<JobLine> lines)
    {
        var writtenCount = 0;
        Exception? exception = null;
        while (writtenCount < lines.Count && !_hasWriteFailed)
        {
            exception = EnsureFileIsOpen();
            if (exception == null)
            {
                (var appendedCount, exception) = AppendLines(_currentFile!, lines, writtenCount);
                writtenCount += appendedCount;
            }

            _hasWriteFailed = exception != null;
            if (_currentFile?.JobIds.Count >= MaxLines)
            {
                Flush();
                CloseStream();
            }
        }

        return (writtenCount, exception);
    }

    /// <summary>Creates the file for the next lines, unless a file is already open. Returns the exception if this fails.</summary>
    public Exception? EnsureFileIsOpen()
    {
        try
        {
            _currentFile ??= CreateFile();
            return null;
        }
        catch (Exception e)
        {
            _hasWriteFailed = true;
            return e;
        }
    }

    /// <summary>Allows writing again after a failure, because disk space may have become available.</summary>
    public void ResetWriteFailure() => _hasWriteFailed = false;

    /// <summary>Flushes all written data to the physical disk.</summary>
    public void Flush(string errorMessage = "Error while closing stream.")
    {
        try
        {
            _currentStream?.Flush(toDisk: true);
        }
        catch (Exception e)
        {
            LogException(e, errorMessage);
        }
    }

    /// <summary>Ends the current file unless it is empty, so that the next lines are stored separately from earlier ones.</summary>
    /// <returns>The number of the file for the next lines. If a file with this number already exists, a higher number is used.</returns>
    public int StartNextFile()
    {
        if (_currentFile?.JobIds.Count == 0)
        {
            return GetNumber(_currentFile.Path);
        }

        CloseStream();
        return _nextNumber;
    }

    /// <summary>Closes the current file, and deletes it if it is empty.</summary>
    public void Close()
    {
        Flush();
        if (_currentFile?.JobIds.Count == 0)
        {
            Log<FileJobStorageLog>.Trace("Deleting empty file {0}", _currentFile.Path);
            Delete(_currentFile);
        }
        else if (_currentFile != null)
        {
            Log<FileJobStorageLog>.Trace("Closing stream {0}", _currentFile.Path);
        }

        CloseStream();
    }

    /// <summary>Creates a file with the next free number and opens it for writing.</summary>
    private JobFile CreateFile()
    {
        string path;
        do
        {
            path = Path.Combine(folder, string.Create(CultureInfo.InvariantCulture, $"{fileNamePrefix}{_nextNumber}.txt"));
            _nextNumber++;
        }
        while (fileSystem.File.Exists(path));

        Log<FileJobStorageLog>.Trace("Open file {0}", path);
        fileSystem.Directory.CreateDirectory(folder);
        _currentStream = fileSystem.FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None);
        return new JobFile(path);
    }

    /// <summary>Appends the lines that still fit into a file, beginning at index <paramref name="start"/>.</summary>
    /// <returns>The number of lines written, and the exception that prevented further lines from being written, or null.</returns>
    private (int WrittenCount, Exception? Exception) AppendLines(JobFile file, IReadOnlyList<JobLine> lines, int start)
    {
        var end = Math.Min(lines.Count, start + MaxLines - file.JobIds.Count);
        var lineEnds = GetLineEnds(file.Size, lines, start, end);
        var byteCount = (int)(lineEnds[^1] - file.Size);
        var buffer = ArrayPool<byte>.Shared.Rent(byteCount);
        Exception? exception = null;
        try
        {
            EncodeLines(lines, start, end, buffer);
            _currentStream!.Stream.Write(buffer, 0, byteCount);
            _currentStream.Flush(toDisk: false);
            AddToSize(file, byteCount);
            StorageProfiler.RegisterStorageOutputTransfer(file.Path, (ulong)byteCount);
        }
        catch (Exception e)
        {
            exception = e;
            CloseStream();
            AddToSize(file, TruncateToCompleteLines(file) - file.Size);
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }

        // After a failure, the file may contain only some of the lines.
        var writtenCount = lineEnds.Count(lineEnd => lineEnd <= file.Size);
        foreach (var line in lines.Skip(start).Take(writtenCount))
        {
            AddJob(line.Id, file);
        }

        if (file.NeededLineCount == 0)
        {
            // Nothing in this file is needed, so it can be deleted.
            _outdatedFiles.Add(file);
        }

        return (writtenCount, exception);
    }

    /// <summary>Returns the file size after each line, assuming that the lines are appended to a file of the given size.</summary>
    private static long[] GetLineEnds(long fileSize, IReadOnlyList<JobLine> lines, int start, int end)
    {
        var lineEnds = new long[end - start];
        var lineEnd = fileSize;
        for (var i = start; i < end; i++)
        {
            lineEnd += lines[i].GetStoredByteCount();
            lineEnds[i - start] = lineEnd;
        }

        return lineEnds;
    }

    /// <summary>Writes lines to a buffer, each with a line feed.</summary>
    /// <param name="end">The index after the last line.</param>
    private static void EncodeLines(IReadOnlyList<JobLine> lines, int start, int end, byte[] buffer)
    {
        var byteCount = 0;
        for (var i = start; i < end; i++)
        {
            byteCount += Encoding.UTF8.GetBytes(lines[i].Text, buffer.AsSpan(byteCount));
            buffer[byteCount] = (byte)'\n';
            byteCount++;
        }
    }

    /// <summary>Truncates a file after its last complete line, and returns the new length.</summary>
    private long TruncateToCompleteLines(JobFile file)
    {
        try
        {
            using var openedFile = fileSystem.FileStream(file.Path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            var stream = openedFile.Stream;
            var length = stream.Length;
            while (length > 0)
            {
                stream.Position = length - 1;
                if (stream.ReadByte() == '\n')
                {
                    break;
                }

                length--;
            }

            stream.SetLength(length);
            return length;
        }
        catch (Exception e)
        {
            Log<FileJobStorageLog>.Info(e, "Cannot truncate {0} after its last complete line.", file.Path);
            return file.Size;
        }
    }

    private void CloseStream()
    {
        var stream = _currentStream;
        _currentFile = null;
        _currentStream = null;
        try
        {
            stream?.Dispose();
        }
        catch (Exception e)
        {
            // On a full disk, closing fails for the same reason as writing.
            Log<FileJobStorageLog>.Trace(e, "Cannot close the file.");
        }
    }
}
