using Nexo;
using Vrelworks.Framework.Logging;
using Xunit;

namespace Framework.Tests;

public class LoggerTests
{
    private readonly ConsoleLines _lines;
    private readonly Logger _logger = Logger.Factory.Create("Farm.Barn.Cow");

    public LoggerTests()
    {
        ProcessState.Reset();
        _lines = new ConsoleLines();
    }

    [Fact]
    public void WritesShortLinesFromWarningsUpwards()
    {
        _logger.Warn("{hungry}");
        _logger.Info("grazing");
        _logger.Error("ate {0}", 42, new InvalidOperationException("too much"));
        Assert.Equal(
            ["Warning: [W] [Cow] {hungry}", "Error: [E] [Cow] ate 42", "Error: Exception caught but exposed via Logger: 'too much' Trace: ''"],
            _lines.All);
    }

    [Fact]
    public void NeverFailsItsCaller()
    {
        _logger.Warn("{0} of {1}", 1);
        _logger.Warn(null, null);
        _logger.Settings.Appender = new AppenderArray([null!]);
        _logger.Warn("lost");
        Assert.Equal("Warning: [W] [Cow] {0} of {1} [1]", _lines.All[0]);
        Assert.Equal("Error: A log record of Farm.Barn.Cow could not be written: NullReferenceException", _lines.All[^1]);

        EngineConsole.MessageLogged += static (_, _, _) => throw new InvalidOperationException("deaf");
        _logger.Warn("nobody hears this");
    }

    [Theory]
    [InlineData(FormatOptions.None, "[VX] [WARN] [2026-05-01 14:03:27] [Farm.Cow] moo (System.Exception:no)")]
    [InlineData(FormatOptions.Default, "[W] [14:03:27] [Cow] moo")]
    [InlineData(FormatOptions.HideTime | FormatOptions.HideLogLevel | FormatOptions.HideCategoryNames | FormatOptions.Compact, "moo (System.Exception:no)")]
    public void BuildsTheLineThatTheOptionsAskFor(FormatOptions options, string line)
    {
        var data = new LogData(LogLevel.Warn, "moo", [], new DateTime(2026, 5, 1, 14, 3, 27), "Farm.Cow", new Exception("no"));
        Assert.Equal(line, new DefaultFormatter(options, DefaultFormatter.DefaultTimeFormat, null).Build(data));
    }
}
