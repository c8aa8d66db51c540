using System.Globalization;
using System.Text;
using Nexo;

namespace Orchado;

/// <summary>Writes the console messages of one run to a log file, with times in UTC. Can be used from any thread.</summary>
/// <remarks>Only the last few logs are kept, and each has a maximum size.</remarks>
internal sealed class RunLog : IDisposable
{
    private const int MaxLogCount = 5;
    private const long MaxFileSize = 4 * 1024 * 1024;

    private readonly Lock _lock = new();
    private readonly StreamWriter _writer;
    private bool _isClosed;
    private int _skippedMessageCount;

    private RunLog(string filePath)
    {
        FilePath = filePath;

        // Lines are not buffered. A full disk would otherwise reject a buffered line again when the file is closed.
        var stream = new FileStream(filePath, FileMode.Create, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
        _writer = new StreamWriter(stream, new UTF8Encoding(false)) { AutoFlush = true };
    }

    public string FilePath { get; }

    /// <summary>
    /// Creates the log file in the data folder. Returns null instead of throwing if the file cannot be written, because the game can run
    /// without it.
    /// </summary>
    public static RunLog? TryCreate(string dataFolder)
    {
        try
        {
            var folder = Directory.CreateDirectory(Path.Combine(dataFolder, "logs"));
            var startTime = DateTime.UtcNow.ToString("yyyyMMdd-HHmmss-fff", CultureInfo.InvariantCulture);
            var log = new RunLog(Path.Combine(folder.FullName, $"run-{startTime}.log"));
            EngineConsole.MessageLogged += log.Write;
            return log;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"The log file could not be created: {e.Message}");
            return null;
        }
    }

    /// <summary>Deletes the logs of all but the last few runs.</summary>
    public void DeleteOldLogs()
    {
        try
        {
            var logs = Directory.GetFiles(Path.GetDirectoryName(FilePath)!, "run-*.log");
            foreach (var oldLog in DatedFiles.FindFilesToDelete(logs, FilePath, MaxLogCount))
            {
                File.Delete(oldLog);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"Old log files could not be deleted: {e.Message}");
        }
    }

    public void Write(string message, string stackTrace, MessageKind kind)
    {
        lock (_lock)
        {
            if (_isClosed)
            {
                return;
            }

            try
            {
                AppendSkippedCount();
                Append(message, stackTrace, kind);
            }
            catch (IOException)
            {
                // A full disk must not stop the game. Later messages may fit again.
                _skippedMessageCount++;
            }
        }
    }

    public void Dispose()
    {
        EngineConsole.MessageLogged -= Write;
        lock (_lock)
        {
            _isClosed = true;
            _writer.Dispose();
        }
    }

    private void AppendSkippedCount()
    {
        if (_skippedMessageCount == 0)
        {
            return;
        }

        _writer.WriteLine($"Messages that could not be written here: {_skippedMessageCount}");
        _skippedMessageCount = 0;
    }

    private void Append(string message, string stackTrace, MessageKind kind)
    {
        var time = DateTime.UtcNow.ToString("HH:mm:ss.fff", CultureInfo.InvariantCulture);
        _writer.WriteLine($"{time} {kind,-9} {message}");
        if (stackTrace.Length > 0)
        {
            _writer.WriteLine(stackTrace);
        }

        if (_writer.BaseStream.Length > MaxFileSize)
        {
            _isClosed = true;
            _writer.WriteLine("The log ends here, because the file has reached its maximum size.");
        }
    }
}
