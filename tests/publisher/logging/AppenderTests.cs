using System.Text.RegularExpressions;
using Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

public class AppenderTests : LoggingTest
{
    private readonly List<(string Text, MessageKind Kind)> _console = [];
    private readonly Logger _logger;
    private readonly string _prefix;

    public AppenderTests()
    {
        _prefix = $"{Host.Now.ToLocalTime():yyyy-MM-dd HH:mm:ss.fffffffzzz} [any] INFO: ";

        // Made after the engine has started anew, or it would miss the changes of the configuration.
        _logger = new Logger("any");
        Config.RegisterAppender("console", new NexoConsoleAppender());
        Config.Current = new Config(["/enable/trace/.*/console"]);
        EngineConsole.MessageLogged += (text, _, kind) => _console.Add((text, kind));
    }

    [Fact]
    public void OtherThreadsReachTheEnginesConsoleOnceAFrameInOrder()
    {
        OnWorker(() =>
        {
            _logger.Info("worker 1");
            _logger.Error("worker 2");
        });
        _logger.Warn("main");
        Assert.Equal("main", Assert.Single(Written()).Text);

        Host.RunFrames();
        Assert.Equal([("main", MessageKind.Warning), ("worker 1", MessageKind.Log), ("worker 2", MessageKind.Error)], Written());
    }

    [Fact]
    public void AFailingListenerOfTheConsoleLosesNoLine()
    {
        EngineConsole.MessageLogged += static (text, _, _) =>
        {
            if (text.EndsWith("worker 1", StringComparison.Ordinal))
            {
                throw new InvalidOperationException("deaf");
            }
        };
        OnWorker(() =>
        {
            _logger.Info("worker 1");
            _logger.Info("worker 2");
        });
        Host.RunFrames();
        OnWorker(() => _logger.Info("worker 3"));
        Host.RunFrames();

        Assert.Equal(["worker 1", "worker 2", "worker 3"], Written().Select(line => line.Text));
    }

    [Fact]
    public void AMessageOfLessThan900CharactersIsOneCall()
    {
        var text = new string('x', 899 - _prefix.Length);
        _logger.Info(text);
        Assert.Equal((_prefix + text, MessageKind.Log), Assert.Single(_console));
    }

    [Fact]
    public void ALongMessageIsCutIntoLinesAndPieces()
    {
        _logger.Info(new InvalidOperationException("why"), new string('x', 2000) + "\r\n\nend");

        const string Suffix = " - with exception System.InvalidOperationException:";
        Assert.Equal(
            [
                _prefix + new string('x', 900 - _prefix.Length), new string('x', 900), new string('x', 200 + _prefix.Length), _prefix,
                $"{_prefix}end{Suffix}", "InvalidOperationException: why",
            ],
            _console.Select(line => line.Text));
    }

    [Fact]
    public void AnAppenderThatStartsOnAnotherThreadComplainsOnceAndStaysSilent()
    {
        NexoConsoleAppender? appender = null;
        OnWorker(() => appender = new NexoConsoleAppender());
        Assert.StartsWith("Could not create Nexo object for logging.  Please make sure", _console[0].Text, StringComparison.Ordinal);
        _console.Clear();
        appender!.WriteMessage(LogLevel.Error, "any", "lost", null);
        Assert.Empty(_console);
    }

    [Fact]
    public void StandardOutputGetsOneLineForEachMessage()
    {
        var before = Console.Out;
        using var output = new StringWriter();
        Console.SetOut(output);
        try
        {
            var time = new DateTime(2026, 3, 2, 9, 0, 0, DateTimeKind.Utc);
            new ConsoleAppender().WriteMessage(LogLevel.Info, "any", "text", null, null, time);
            new ConsoleAppender().WriteMessage(LogLevel.Warn, "any", "text", new InvalidOperationException("why"), null, time);
        }
        finally
        {
            Console.SetOut(before);
        }

        Assert.Equal(
            "2026-03-02 09:00:00+00:00 [any] INFO: text\n"
            + "2026-03-02 09:00:00+00:00 [any] WARN: text\n  Exception: System.InvalidOperationException: why\n\n",
            output.ToString().ReplaceLineEndings("\n"));
    }

    [Fact]
    public void TheEnginesMessagesAreForwardedButNeverEchoed()
    {
        using var forwarder = new LogCallbackForwarder("engine", true);
        EngineConsole.MessageLogged += forwarder.Handler;
        Config.Current = new Config(["/enable/trace/.*/memory", "/enable/trace/any/console"]);

        EngineConsole.LogWarning("from the engine");
        OnWorker(() => _logger.Info("from a worker"));
        Host.RunFrames();
        forwarder.Handler("own", "at Quenza.Core.QLogger.Config", MessageKind.Log);
        new LogCallbackForwarder("open", false).Handler("own", "at Quenza.Core.QLogger.Config", MessageKind.Exception);

        Assert.Equal(
            [
                (LogLevel.Warn, "from the engine\n"), (LogLevel.Info, "from a worker"),
                (LogLevel.Error, "own\nat Quenza.Core.QLogger.Config"),
            ],
            Memory.Lines.Select(line => (line.Level, line.Message)));
    }

    private static void OnWorker(ThreadStart work)
    {
        var worker = new Thread(work);
        worker.Start();
        worker.Join();
    }

    private List<(string Text, MessageKind Kind)> Written() =>
        [.. _console.Select(line => (Regex.Replace(line.Text, "^.*: ", ""), line.Kind))];
}
