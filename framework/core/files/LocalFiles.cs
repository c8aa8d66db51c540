/*
 * Gives line-based access to local text files and formats file sizes for display. The reader opens
 * its file in the constructor, where a missing file or a failed open is logged instead of thrown,
 * so callers check IsAvailable or handle null results. The writer opens its file on construction
 * too, but a failure there reaches the caller. Both hold their file open until Close or Dispose.
 */
using System.Text;
using Nexo;
using Vrelworks.Framework.Logging;
using Disk = System.IO.File;

namespace Vrelworks.Framework.Core.File;

/// <summary>Reads a text file line by line. If the file does not exist, every read returns null.</summary>
public class LocalFileReader : IDisposable
{
    private static readonly Logger Logger = Logger.Factory.Create<LocalFileReader>();
    private readonly string _fileName;
    /// <summary>
    /// Null if the file was missing, could not be opened or has been closed.
    /// </summary>
    private StreamReader? _reader;

    public LocalFileReader(string fileName)
    {
        _fileName = fileName;
        if (!Disk.Exists(fileName))
        {
            Logger.Debug("File is not exists for reading: " + fileName);
            return;
        }

        try
        {
            // A byte order mark in the file takes precedence over UTF-8.
            _reader = new StreamReader(AtomicFile.Open(fileName), Encoding.UTF8, detectEncodingFromByteOrderMarks: true);
        }
        catch (Exception e)
        {
            Logger.Error("An exception occured during stream opening: " + fileName, e);
        }
    }

    public bool IsAvailable => _reader != null;

    public virtual string? ReadLine() => _reader?.ReadLine();

    /// <summary>
    /// Checking EndOfStream first makes an empty or fully read file give null instead of an empty
    /// string.
    /// </summary>
    public virtual string? ReadToEnd() => _reader is { EndOfStream: false } ? _reader.ReadToEnd() : null;

    /// <summary>
    /// Reads synchronously, so the caller blocks until the returned task is already complete.
    /// </summary>
    public virtual Task<string?> ReadToEndAsync() => Task.FromResult(ReadToEnd());

    public virtual async Task<string?> ReadLineAsync() => _reader == null ? null : await _reader.ReadLineAsync().ConfigureAwait(false);

    public void Close()
    {
        try
        {
            _reader?.Dispose();
            // Makes a repeated Close do nothing and later reads return null.
            _reader = null;
        }
        catch (Exception e)
        {
            Logger.Error("unable to close file: {0}", _fileName, e);
        }
    }

    public void Dispose()
    {
        Close();
        GC.SuppressFinalize(this);
    }
}

/// <summary>Writes a text file line by line. Each line is written to the file immediately.</summary>
public class LocalFileWriter(string fileName) : IDisposable
{
    private static readonly Logger Logger = Logger.Factory.Create<LocalFileWriter>();
    /// <summary>
    /// Discards existing content, and ends lines with "\n" on every platform.
    /// </summary>
    private readonly StreamWriter _writer = new(fileName, append: false) { AutoFlush = true, NewLine = "\n" };

    public virtual void WriteLine(string? line) => _writer.WriteLine(line);

    public virtual Task WriteLineAsync(string? line) => _writer.WriteLineAsync(line);

    public void Close()
    {
        try
        {
            _writer.Dispose();
        }
        catch (Exception e)
        {
            Logger.Error("unable to close file: {0}", fileName, e);
        }
    }

    public void Dispose()
    {
        Close();
        GC.SuppressFinalize(this);
    }
}

public static class FileUtils
{
    private static readonly string[] Units = ["B", "KB", "MB", "GB", "TB", "PB"];

    /// <summary>Returns a file size in whole units, such as "1KB" for 1536 bytes.</summary>
    public static string ToFileSizeString(long fileSize)
    {
        if (fileSize < 0)
        {
            return "N/A";
        }

        var unitIndex = 0;
        // Integer division drops the remainder, so 1048575 bytes become "1023KB". The index bound
        // keeps larger sizes in PB.
        while (fileSize >= 1024 && unitIndex < Units.Length - 1)
        {
            fileSize /= 1024;
            unitIndex++;
        }

        return $"{fileSize}{Units[unitIndex]}";
    }
}
