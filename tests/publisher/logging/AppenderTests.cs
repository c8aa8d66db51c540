using System.Text.RegularExpressions;
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

public class AppenderTests : LoggingTestBase
{
    private readonly List<(string Text, MessageKind Kind)> _consoleMessages = [];
    private readonly Logger _logger;
    private readonly string _prefix;

    public AppenderTests()
    {
        _prefix = $"{Host.Now.ToLocalTime():yyyy-MM-dd HH:mm:ss.fffffffzzz} [any] INFO: ";

        // The logger must be created after the engine has restarted, or it would miss configuration changes.
        _logger = new Logger("any");
        Config.RegisterAppender("console", new NexoConsoleAppender());
        Config.Current = new Config(["/enable/trace/.*/console"]);
        EngineConsole.MessageLogged += (text, _, kind) => _consoleMessages.Add((text, kind));
    }

    [Fact]
    public void MessagesOfOtherThreadsReachTheConsoleInTheNextFrame()
    {
        RunOnWorkerThread(() =>
        {
            _logger.Info("worker 1");
            _logger.Error("worker 2");
        });
        _logger.Warn("main");
        Assert.Equal("main", Assert.Single(GetConsoleMessages()).Text);

        Host.RunFrames();
        Assert.Equal([("main", MessageKind.Warning), ("worker 1", MessageKind.Log), ("worker 2", MessageKind.Error)], GetConsoleMessages());
    }

    [Fact]
    public void AnExceptionInAConsoleListenerLosesNoMessage()
    {
        EngineConsole.MessageLogged += static (text, _, _) =>
        {
            if (text.EndsWith("worker 1", StringComparison.Ordinal))
            {
                throw new InvalidOperationException("deaf");
            }
        };
        RunOnWorkerThread(() =>
        {
            _logger.Info("worker 1");
            _logger.Info("worker 2");
        });
        Host.RunFrames();
        RunOnWorkerThread(() => _logger.Info("worker 3"));
        Host.RunFrames();

        Assert.Equal(["worker 1", "worker 2", "worker 3"], GetConsoleMessages().Select(line => line.Text));
    }

    [Fact]
    public void AMessageUnder900CharactersIsNotSplit()
    {
        var text = new string('x', 899 - _prefix.Length);
        _logger.Info(text);
        Assert.Equal((_prefix + text, MessageKind.Log), Assert.Single(_consoleMessages));
    }

    [Fact]
    public void ALongMessageIsSplitIntoLinesAndParts()
    {
        _logger.Info(new InvalidOperationException("why"), new string('x', 2000) + "\r\n\nend");

        const string Suffix = " - with exception System.InvalidOperationException:";
        Assert.Equal(
            [
                _prefix + new string('x', 900 - _prefix.Length), new string('x', 900), new string('x', 200 + _prefix.Length), _prefix,
                $"{_prefix}end{Suffix}", "InvalidOperationException: why",
            ],
            _consoleMessages.Select(line => line.Text));
    }

    [Fact]
    public void AnAppenderCreatedOnAnotherThreadLogsOnlyItsError()
    {
        NexoConsoleAppender? appender = null;
        RunOnWorkerThread(() => appender = new NexoConsoleAppender());
        Assert.StartsWith(
            "Could not create Nexo object for logging.  Please make sure", _consoleMessages[0].Text, StringComparison.Ordinal);

        _consoleMessages.Clear();
        appender!.WriteMessage(LogLevel.Error, "any", "lost", null);
        Assert.Empty(_consoleMessages);
    }

    [Fact]
    public void TheConsoleAppenderWritesOneLinePerMessage()
    {
        var originalOutput = Console.Out;
        using var output = new StringWriter();
        Console.SetOut(output);
        try
        {
            var time = new DateTime(2026, 3, 2, 9, 0, 0, DateTimeKind.Utc);
            new ConsoleAppender().WriteMessage(LogLevel.Info, "any", "text", null, stackTrace: null, time);
            new ConsoleAppender().WriteMessage(LogLevel.Warn, "any", "text", new InvalidOperationException("why"), stackTrace: null, time);
        }
        finally
        {
            Console.SetOut(originalOutput);
        }

        Assert.Equal(
            "2026-03-02 09:00:00+00:00 [any] INFO: text\n"
            + "2026-03-02 09:00:00+00:00 [any] WARN: text\n  Exception: System.InvalidOperationException: why\n\n",
            output.ToString().ReplaceLineEndings("\n"));
    }

    [Fact]
    public void EngineMessagesAreForwardedWithoutAnEcho()
    {
        using var forwarder = new LogCallbackForwarder("engine", preventRecursion: true);
        EngineConsole.MessageLogged += forwarder.Handler;
        Config.Current = new Config(["/enable/trace/.*/memory", "/enable/trace/any/console"]);

        EngineConsole.LogWarning("from the engine");
        RunOnWorkerThread(() => _logger.Info("from a worker"));
        Host.RunFrames();
        forwarder.Handler("own", "at Quenza.Core.QLogger.Config", MessageKind.Log);
        new LogCallbackForwarder("open", preventRecursion: false).Handler("own", "at Quenza.Core.QLogger.Config", MessageKind.Exception);

        Assert.Equal(
            [
                (LogLevel.Warn, "from the engine\n"), (LogLevel.Info, "from a worker"),
                (LogLevel.Error, "own\nat Quenza.Core.QLogger.Config"),
            ],
            Appender.Lines.Select(line => (line.Level, line.Message)));
    }

    private static void RunOnWorkerThread(ThreadStart work)
    {
        var worker = new Thread(work);
        worker.Start();
        worker.Join();
    }

    private List<(string Text, MessageKind Kind)> GetConsoleMessages() =>
        [.. _consoleMessages.Select(line => (Regex.Replace(line.Text, "^.*: ", ""), line.Kind))];
}
