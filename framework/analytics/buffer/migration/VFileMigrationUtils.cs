using System.Text;
using Vrelworks.Framework.Logging;
using Disk = System.IO.File;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Reads a text file from the last line to the first, so that the file can be truncated while it is read.</summary>
public sealed class VFileMigrationUtils : IDisposable
{
    private const int BufferLength = 1024;
    private readonly Logger _logger = Logger.Factory.Create<VFileMigrationUtils>();
    private readonly FileStream? _readWriteFileStream;
    private Func<string, CaptureState>? _onCaptureLine;

    public VFileMigrationUtils(string fileName)
    {
        if (!Disk.Exists(fileName))
        {
            _logger.Warn("Legacy Buffer File does NOT exists for migration.");
            return;
        }

        _readWriteFileStream = new FileStream(fileName, FileMode.Open, FileAccess.ReadWrite, FileShare.ReadWrite);
        _logger.Debug("Legacy Buffer File exists for migration...");
    }

    /// <summary>The result of processing a line.</summary>
    public enum CaptureState
    {
        Accept = 0,
        Skip = 1,

        /// <summary>The line could not be processed. Reading stops.</summary>
        Decline = 2,
    }

    public bool Exists => _readWriteFileStream != null;

    /// <summary>The position in the file where the last processed line starts, or -1 if no line has been processed.</summary>
    public long Position { get; private set; } = -1;

    public long FileLength => _readWriteFileStream?.Length ?? 0;

    public int TotalLineProcessed { get; private set; }

    public int TotalValidEventProcessed { get; private set; }

    /// <summary>Calls <paramref name="onCaptureLine"/> for each line, starting with the last.</summary>
    /// <returns>Whether the start of the file was reached.</returns>
    public bool ReadAllLinesReverseSync(Func<string, CaptureState> onCaptureLine)
    {
        if (_readWriteFileStream == null)
        {
            _logger.Error("The file is not exists. Therefore cannot read the file.");
            return false;
        }

        (_onCaptureLine, Position, TotalLineProcessed) = (onCaptureLine, -1, 0);
        try
        {
            return ReadLinesBackwards(_readWriteFileStream);
        }
        catch (IOException e)
        {
            _logger.Error("The old buffer cannot be read: {0}", e.Message, e);
            return false;
        }
    }

    /// <summary>Truncates the file.</summary>
    public void Shrink(long length)
    {
        try
        {
            _readWriteFileStream?.SetLength(length);
            _readWriteFileStream?.FlushAsync();
        }
        catch (IOException)
        {
            // If the file stays longer, some events are migrated again, but none are lost.
        }
    }

    public void Dispose() => _readWriteFileStream?.Dispose();

    private bool ReadLinesBackwards(FileStream file)
    {
        var buffer = new byte[BufferLength];
        for (var end = file.Length; end > 0;)
        {
            var start = Math.Max(0, end - buffer.Length);
            var length = (int)(end - start);
            file.Position = start;
            file.ReadExactly(buffer, 0, length);
            var (isRead, first) = ProcessCompleteLines(buffer, start, length);
            if (!isRead)
            {
                return false;
            }

            if (first > 0)
            {
                // What is left before the first whole line of this chunk, together with its line feed.
                end = start + first;
            }
            else if (start == 0)
            {
                // No line feed is left before it: the first line of the file.
                Position = 0;
                return CaptureLineFromBuffer(buffer, 0, first < 0 ? length : 0);
            }
            else
            {
                Array.Resize(ref buffer, buffer.Length * 2);
            }
        }

        return true;
    }

    /// <returns>Whether to go on, and where the last captured line begins in the chunk; -1 when there was none.</returns>
    private (bool IsRead, int First) ProcessCompleteLines(byte[] buffer, long start, int length)
    {
        var (lineEnd, first) = (length, -1);
        for (var i = length - 1; i >= 0; i--)
        {
            if (buffer[i] != (byte)'\n')
            {
                continue;
            }

            if (i + 1 < lineEnd)
            {
                first = i + 1;
                Position = start + first;
                if (!CaptureLineFromBuffer(buffer, first, lineEnd - first))
                {
                    return (false, first);
                }
            }

            lineEnd = i;
        }

        return (true, first);
    }

    private bool CaptureLineFromBuffer(byte[] buffer, int offset, int length)
    {
        if (length == 0)
        {
            return true;
        }

        TotalLineProcessed++;
        try
        {
            switch (_onCaptureLine!(Encoding.UTF8.GetString(buffer, offset, length).TrimEnd('\n')))
            {
                case CaptureState.Decline:
                    return false;
                case CaptureState.Accept:
                    TotalValidEventProcessed++;
                    break;
            }

            return true;
        }
        catch (Exception e)
        {
            _logger.Error("An exception occurred while invoking the capture delegate: " + e.Message);
            return false;
        }
    }
}
