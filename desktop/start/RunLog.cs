using System.Globalization;
using System.Text;
using Nexo;

namespace Orchado;

/// <summary>Keeps what the console says in a file for each run: the last few runs, none without end. Times are UTC. Any thread may write.</summary>
internal sealed class RunLog : IDisposable
{
    private const int RunsKept = 5;
    private const long LongestFile = 4 << 20;

    private readonly Lock _gate = new();
    private readonly StreamWriter _writer;
    private bool _hasEnded;
    private int _missed;

    private RunLog(string file)
    {
        File = file;

        // No line waits in a buffer: a full disk, which has refused it once, would refuse it again when the file is closed.
        var stream = new FileStream(file, FileMode.Create, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
        _writer = new StreamWriter(stream, new UTF8Encoding(false)) { AutoFlush = true };
    }

    public string File { get; }

    /// <summary>Begins the log of this run in the data folder; none where it cannot be written, for the game is worth more than its log.</summary>
    public static RunLog? Begin(string dataFolder)
    {
        try
        {
            var folder = Directory.CreateDirectory(Path.Combine(dataFolder, "logs"));
            var log = new RunLog(Path.Combine(folder.FullName, $"run-{DateTime.UtcNow.ToString("yyyyMMdd-HHmmss-fff", CultureInfo.InvariantCulture)}.log"));
            EngineConsole.MessageLogged += log.Write;
            return log;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"This run has no log: {e.Message}");
            return null;
        }
    }

    /// <summary>Removes the logs of all but the last few runs.</summary>
    public void RemoveOld()
    {
        try
        {
            var logs = Directory.GetFiles(Path.GetDirectoryName(File)!, "run-*.log");
            Array.ForEach(DatedFiles.Surplus(logs, File, RunsKept), System.IO.File.Delete);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineConsole.LogWarning($"Old logs could not be removed: {e.Message}");
        }
    }

    public void Write(string message, string stackTrace, MessageKind kind)
    {
        lock (_gate)
        {
            if (_hasEnded)
            {
                return;
            }

            try
            {
                AppendMissed();
                Append(message, stackTrace, kind);
            }
            catch (IOException)
            {
                // A full disk must not stop the game, and may have room again later.
                _missed++;
            }
        }
    }

    public void Dispose()
    {
        EngineConsole.MessageLogged -= Write;
        lock (_gate)
        {
            _hasEnded = true;
            _writer.Dispose();
        }
    }

    private void AppendMissed()
    {
        if (_missed > 0)
        {
            _writer.WriteLine($"Messages that are missing here, which the disk did not take: {_missed}");
            _missed = 0;
        }
    }

    private void Append(string message, string stackTrace, MessageKind kind)
    {
        _writer.WriteLine($"{DateTime.UtcNow.ToString("HH:mm:ss.fff", CultureInfo.InvariantCulture)} {kind,-9} {message}");
        if (stackTrace.Length > 0)
        {
            _writer.WriteLine(stackTrace);
        }

        if (_writer.BaseStream.Length > LongestFile)
        {
            _hasEnded = true;
            _writer.WriteLine("The log of this run ends here, because it has become too long.");
        }
    }
}
