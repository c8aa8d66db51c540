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

    /// <summary>
    /// Calls <paramref name="onCaptureLine"/> for each line, starting with the last. Returns whether the start of the file was reached.
    /// </summary>
    public bool ReadAllLinesReverseSync(Func<string, CaptureState> onCaptureLine)
    {
        if (_readWriteFileStream == null)
        {
            _logger.Error("The file is not exists. Therefore cannot read the file.");
            return false;
        }

        _onCaptureLine = onCaptureLine;
        Position = -1;
        TotalLineProcessed = 0;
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

    /// <summary>Truncates the file to the given length.</summary>
    public void Shrink(long length)
    {
        try
        {
            _readWriteFileStream?.SetLength(length);
            _readWriteFileStream?.Flush();
        }
        catch (IOException)
        {
            // If the file stays longer, some events are migrated again, but none are lost.
        }
    }

    public void Dispose() => _readWriteFileStream?.Dispose();

    /// <summary>Reads the file in chunks, starting with the last. Returns false if a line could not be processed.</summary>
    private bool ReadLinesBackwards(FileStream file)
    {
        var buffer = new byte[BufferLength];
        var chunkEnd = file.Length;
        while (chunkEnd > 0)
        {
            var chunkStart = Math.Max(0, chunkEnd - buffer.Length);
            var chunkLength = (int)(chunkEnd - chunkStart);
            file.Position = chunkStart;
            file.ReadExactly(buffer, 0, chunkLength);
            var (canContinue, firstLineIndex) = ProcessCompleteLines(buffer, chunkStart, chunkLength);
            if (!canContinue)
            {
                return false;
            }

            if (firstLineIndex > 0)
            {
                // The next chunk ends before the first complete line of this one.
                chunkEnd = chunkStart + firstLineIndex;
            }
            else if (chunkStart == 0)
            {
                // No other line precedes the end of this chunk, so the whole chunk is the first line of the file.
                Position = 0;
                return CaptureLineFromBuffer(buffer, 0, chunkLength);
            }
            else
            {
                // The line is longer than the buffer.
                Array.Resize(ref buffer, buffer.Length * 2);
            }
        }

        return true;
    }

    /// <summary>
    /// Processes the complete lines of a chunk, starting with the last. The text before the first line feed may be only the end of a line,
    /// so the caller reads it again as part of the next chunk.
    /// </summary>
    /// <param name="chunkStart">The position of the chunk in the file.</param>
    /// <returns>
    /// Whether to continue reading, and the index in the buffer at which the first processed line begins, or -1 if no line was processed.
    /// </returns>
    private (bool CanContinue, int FirstLineIndex) ProcessCompleteLines(byte[] buffer, long chunkStart, int chunkLength)
    {
        var lineEnd = chunkLength;
        var firstLineIndex = -1;
        for (var i = chunkLength - 1; i >= 0; i--)
        {
            if (buffer[i] != (byte)'\n')
            {
                continue;
            }

            var lineStart = i + 1;
            var isEmptyLine = lineStart >= lineEnd;
            if (!isEmptyLine)
            {
                firstLineIndex = lineStart;
                Position = chunkStart + lineStart;
                if (!CaptureLineFromBuffer(buffer, lineStart, lineEnd - lineStart))
                {
                    return (false, firstLineIndex);
                }
            }

            lineEnd = i;
        }

        return (true, firstLineIndex);
    }

    /// <summary>Passes a line to the callback. Returns false if reading must stop.</summary>
    private bool CaptureLineFromBuffer(byte[] buffer, int offset, int length)
    {
        if (length == 0)
        {
            return true;
        }

        TotalLineProcessed++;
        try
        {
            var line = Encoding.UTF8.GetString(buffer, offset, length).TrimEnd('\n');
            var captureState = _onCaptureLine!(line);
            if (captureState == CaptureState.Accept)
            {
                TotalValidEventProcessed++;
            }

            return captureState != CaptureState.Decline;
        }
        catch (Exception e)
        {
            _logger.Error("An exception occurred while invoking the capture delegate: " + e.Message);
            return false;
        }
    }
}
