/*
 * Checks the logger from the call to the finished console line. Most calls go through one logger
 * for a nested category, and ConsoleLog collects the resulting lines for comparison. The format
 * test bypasses both and passes a LogData record straight to DefaultFormatter. The constructor
 * resets static state before it attaches the console log, so level and listeners do not carry over
 * between tests.
 */
using Nexo;
using Vrelworks.Framework.Logging;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests which messages the logger writes to the console, and in which format.</summary>
public class LoggerTests
{
    private readonly ConsoleLog _console;
    /// <summary>
    /// Field initialisers run before the constructor body, so this logger already exists when the
    /// static state is reset.
    /// </summary>
    private readonly Logger _logger = Logger.Factory.Create("Farm.Barn.Cow");

    public LoggerTests()
    {
        StaticState.Reset();
        _console = new ConsoleLog();
    }

    [Fact]
    public void OnlyWarningsAndErrorsAreLoggedByDefault()
    {
        _logger.Warn("{hungry}");
        _logger.Info("grazing");
        // The placeholder consumes 42, and the exception left over gets a line of its own. Its
        // trace is empty because it was never thrown.
        _logger.Error("ate {0}", 42, new InvalidOperationException("too much"));
        Assert.Equal(
            [
                "Warning: [W] [Cow] {hungry}",
                "Error: [E] [Cow] ate 42",
                "Error: Exception caught but exposed via Logger: 'too much' Trace: ''",
            ],
            _console.Lines);
    }

    [Fact]
    public void InvalidArgumentsAndAppendersDoNotThrow()
    {
        // The format string needs two arguments.
        _logger.Warn("{0} of {1}", 1);
        _logger.Warn(null, null);
        // The null appender makes writing fail. The logger catches this and reports the category
        // and the exception type on the console.
        _logger.Settings.Appender = new AppenderArray([null!]);
        _logger.Warn("lost");
        // When formatting fails, the raw template is written, followed by the arguments in
        // brackets.
        Assert.Equal("Warning: [W] [Cow] {0} of {1} [1]", _console.Lines[0]);
        Assert.Equal("Error: A log record of Farm.Barn.Cow could not be written: NullReferenceException", _console.Lines[^1]);
    }

    [Fact]
    public void AFailingConsoleListenerDoesNotStopTheCaller()
    {
        EngineConsole.MessageLogged += static (_, _, _) => throw new InvalidOperationException("A broken listener.");
        _logger.Warn("moo");
        Assert.Contains("Warning: [W] [Cow] moo", _console.Lines);
    }

    [Theory]
    [InlineData(FormatOptions.None, "[VX] [WARN] [2026-05-01 14:03:27] [Farm.Cow] moo (System.Exception:no)")]
    [InlineData(FormatOptions.Default, "[W] [14:03:27] [Cow] moo")]
    [InlineData(FormatOptions.HideTime | FormatOptions.HideLogLevel | FormatOptions.HideCategoryNames | FormatOptions.Compact, "moo (System.Exception:no)")]
    public void TheFormatOptionsDetermineTheLine(FormatOptions options, string expectedLine)
    {
        // The same record serves each case: None prints the full level, date and category, while
        // Default shortens them and leaves out the exception.
        var data = new LogData(LogLevel.Warn, "moo", [], new DateTime(2026, 5, 1, 14, 3, 27), "Farm.Cow", new Exception("no"));
        var formatter = new DefaultFormatter(options, DefaultFormatter.DefaultTimeFormat, colorize: null);
        Assert.Equal(expectedLine, formatter.Build(data));
    }
}
