/*
 * Checks how log messages reach the engine's console and the standard output, and how engine
 * messages get back into the loggers. The constructor routes every logger to a NexoConsoleAppender
 * and collects what EngineConsole reports in _consoleMessages. Messages logged on the test's
 * thread arrive there at once, while those of a worker thread arrive only when Host.RunFrames is
 * called. The forwarder tests replace the rules so that messages go to the recording Appender of
 * the base class.
 */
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
    /// <summary>
    /// The exact start of a message that _logger writes at level INFO. It is computed once, so
    /// comparisons hold only while Host.Now keeps its value from construction.
    /// </summary>
    private readonly string _prefix;

    public AppenderTests()
    {
        _prefix = $"{Host.Now.ToLocalTime():yyyy-MM-dd HH:mm:ss.fffffffzzz} [any] INFO: ";

        // The logger must be created after the engine has restarted, or it would miss configuration changes.
        _logger = new Logger("any");
        // Created on the test's own thread, because an appender created on a worker thread only
        // reports an error and writes nothing.
        Config.RegisterAppender("console", new NexoConsoleAppender());
        Config.Current = new Config(["/enable/trace/.*/console"]);
        EngineConsole.MessageLogged += (text, _, kind) => _consoleMessages.Add((text, kind));
    }

    [Fact]
    public void MessagesOfOtherThreadsReachTheConsoleInTheNextFrame()
    {
        // The worker has finished before "main" is logged, yet "main" is the first message on the
        // console, since the others wait for a frame.
        RunOnWorkerThread(() =>
        {
            _logger.Info("worker 1");
            _logger.Error("worker 2");
        });
        _logger.Warn("main");
        Assert.Equal([("main", MessageKind.Warning)], GetMessagesWithoutPrefix());

        Host.RunFrames();
        Assert.Equal(
            [("main", MessageKind.Warning), ("worker 1", MessageKind.Log), ("worker 2", MessageKind.Error)], GetMessagesWithoutPrefix());
    }

    [Fact]
    public void AnExceptionInAConsoleListenerLosesNoMessage()
    {
        // Added after the recording listener, which has therefore already stored "worker 1" when
        // this one throws.
        EngineConsole.MessageLogged += static (text, _, _) =>
        {
            if (text.EndsWith("worker 1", StringComparison.Ordinal))
            {
                throw new InvalidOperationException("boom");
            }
        };
        RunOnWorkerThread(() =>
        {
            _logger.Info("worker 1");
            _logger.Info("worker 2");
        });
        Host.RunFrames();
        // A message logged after the exception shows that the queue is still being emptied in
        // later frames.
        RunOnWorkerThread(() => _logger.Info("worker 3"));
        Host.RunFrames();

        Assert.Equal(["worker 1", "worker 2", "worker 3"], GetMessagesWithoutPrefix().Select(static message => message.Text));
    }

    [Fact]
    public void AMessageUnder900CharactersIsNotSplit()
    {
        // The prefix counts towards the limit, so prefix and text together have 899 characters.
        var text = new string('x', 899 - _prefix.Length);
        _logger.Info(text);
        Assert.Equal((_prefix + text, MessageKind.Log), Assert.Single(_consoleMessages));
    }

    /// <summary>Each line is split into parts of up to 900 characters. Only the first part of a line has a prefix.</summary>
    [Fact]
    public void ALongMessageIsSplitIntoLinesAndParts()
    {
        const int MaxLength = 900;
        var longLine = new string('x', 2000);
        // "\r\n" counts as one line break, so this gives three lines: the long one, an empty one
        // and "end".
        _logger.Info(new InvalidOperationException("why"), $"{longLine}\r\n\nend");

        // The prefix has 46 characters, so the long line becomes 2046 characters and is split into
        // parts of 900, 900 and 246.
        var partsOfLongLine = (_prefix + longLine).Chunk(MaxLength).Select(static part => new string(part));
        // The empty line still yields a message with just the prefix. The exception's type is
        // appended to the last line, and its description follows as a message without a prefix.
        Assert.Equal(
            [
                .. partsOfLongLine,
                _prefix,
                $"{_prefix}end - with exception System.InvalidOperationException:",
                "InvalidOperationException: why",
            ],
            _consoleMessages.Select(static message => message.Text));
    }

    [Fact]
    public void AnAppenderCreatedOnAnotherThreadLogsOnlyItsError()
    {
        NexoConsoleAppender? appender = null;
        RunOnWorkerThread(() => appender = new NexoConsoleAppender());
        Assert.StartsWith(
            "Could not create Nexo object for logging.  Please make sure", _consoleMessages[0].Text, StringComparison.Ordinal);

        _consoleMessages.Clear();
        // Called directly because this appender is not registered. The message must vanish without
        // an exception.
        appender!.WriteMessage(LogLevel.Error, "any", "lost", e: null);
        Assert.Empty(_consoleMessages);
    }

    [Fact]
    public void TheConsoleAppenderWritesOneLinePerMessage()
    {
        // Console.Out is shared by the whole process, so it is restored even on failure; otherwise
        // later output would go to a disposed writer.
        var originalOutput = Console.Out;
        using var output = new StringWriter();
        Console.SetOut(output);
        try
        {
            var time = new DateTime(2026, 3, 2, 9, 0, 0, DateTimeKind.Utc);
            var appender = new ConsoleAppender();
            appender.WriteMessage(LogLevel.Info, "any", "text", e: null, stackTrace: null, time);
            appender.WriteMessage(LogLevel.Warn, "any", "text", new InvalidOperationException("why"), stackTrace: null, time);
        }
        finally
        {
            Console.SetOut(originalOutput);
        }

        // The exception adds an indented line and a blank one. Line endings are normalised because
        // they differ between platforms.
        Assert.Equal(
            "2026-03-02 09:00:00+00:00 [any] INFO: text\n"
            + "2026-03-02 09:00:00+00:00 [any] WARN: text\n  Exception: System.InvalidOperationException: why\n\n",
            output.ToString().ReplaceLineEndings("\n"));
    }

    [Fact]
    public void EngineMessagesAreForwardedToALogger()
    {
        using var forwarder = new LogCallbackForwarder("engine", preventRecursion: true);
        EngineConsole.MessageLogged += forwarder.Handler;
        // Sends messages to memory only, so that the forwarded warning does not return to the
        // engine's console.
        Config.Current = new Config(["/enable/trace/.*/memory"]);
        EngineConsole.LogWarning("from the engine");
        // The line break separates the text from the stack trace, and nothing follows it here.
        Assert.Equal((LogLevel.Warn, "engine", "from the engine\n"), GetRecordedMessages().Single());
    }

    /// <summary>The loggers write to the engine's console. If these messages were forwarded again, the recursion would never end.</summary>
    [Fact]
    public void MessagesOfLoggersAreNotForwardedAgain()
    {
        using var forwarder = new LogCallbackForwarder("engine", preventRecursion: true);
        EngineConsole.MessageLogged += forwarder.Handler;
        Config.Current = new Config(["/enable/trace/.*/memory", "/enable/trace/any/console"]);
        // A worker's message is written to the engine's console during RunFrames, outside the call
        // to Info, and the forwarder must recognise it there too.
        RunOnWorkerThread(() => _logger.Info("from a logger"));
        Host.RunFrames();
        Assert.Equal((LogLevel.Info, "any", "from a logger"), GetRecordedMessages().Single());
    }

    /// <summary>The stack trace shows that a message comes from a logger.</summary>
    [Fact]
    public void MessagesOfLoggersAreForwardedOnlyIfRecursionIsAllowed()
    {
        const string LoggerStackTrace = "at Quenza.Core.QLogger.Config";
        Config.Current = new Config(["/enable/trace/.*/memory"]);
        using var defaultForwarder = new LogCallbackForwarder("engine", preventRecursion: true);
        defaultForwarder.Handler("text", LoggerStackTrace, MessageKind.Log);
        Assert.Empty(Appender.Lines);

        using var recursiveForwarder = new LogCallbackForwarder("engine", preventRecursion: false);
        // The same stack trace now passes, and the kind Exception becomes the level Error.
        recursiveForwarder.Handler("text", LoggerStackTrace, MessageKind.Exception);
        Assert.Equal((LogLevel.Error, "engine", $"text\n{LoggerStackTrace}"), GetRecordedMessages().Single());
    }

    /// <summary>
    /// Waits for the thread to end, which keeps the order of messages predictable. An unhandled
    /// exception in the work would end the test process rather than fail one test.
    /// </summary>
    private static void RunOnWorkerThread(ThreadStart work)
    {
        var worker = new Thread(work);
        worker.Start();
        worker.Join();
    }

    private IEnumerable<(LogLevel Level, string Logger, string Text)> GetRecordedMessages() =>
        Appender.Lines.Select(static line => (line.Level, line.Name, line.Message));

    /// <summary>Returns the messages on the engine's console without their time, logger and level.</summary>
    private List<(string Text, MessageKind Kind)> GetMessagesWithoutPrefix() =>
        [.. _consoleMessages.Select(static message => (Regex.Replace(message.Text, "^.*: ", ""), message.Kind))];
}
