using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

/// <summary>
/// Tests logging rules. For example, "/enable/warn/Farm/memory" makes the appender "memory" receive the warnings and errors of all loggers
/// whose names contain "Farm".
/// </summary>
public class ConfigTests : LoggingTestBase
{
    [Theory]
    [InlineData("Warn Error", "/enable/warn/.*/memory")]
    [InlineData("Error", "/enable/trace/.*/memory", "/disable/warn/Config/memory")]

    // The first character is the separator, and a level can be a number.
    [InlineData("Info Warn Error", "|ENABLE|2|Tests$| Memory ,elsewhere")]

    // Patterns are case-sensitive, so the second rule does not match.
    [InlineData("Trace Debug Info Warn Error", "/enable/trace/.*/memory", "/disable/error/config/memory")]

    // Any first word except "enable" disables the appender, even " enable" with a space.
    [InlineData("", "/enable/trace/.*/memory", "/ enable/error/.*/memory")]

    // No message has level 9, and the other rules are incomplete.
    [InlineData("", "/enable/9/.*/memory", "", "/", null, "/enable/trace/.*")]

    // These rules apply only to certain players.
    [InlineData("", "/enable/trace/.*/memory/", "/enable/trace/.*/memory/Ann, Bob")]
    public void TheLastMatchingRuleApplies(string levels, params string?[] lines)
    {
        // The appender "memory" was registered first, so it is the lowest bit of the mask.
        const int MemoryAppender = 1;
        var config = Config.Load(lines).Config!;
        var enabledLevels = Enum.GetValues<LogLevel>()
            .Where(level => config.GetAppenders(typeof(ConfigTests).FullName, level) == MemoryAppender);
        Assert.Equal(levels, string.Join(' ', enabledLevels));
    }

    /// <summary>The IDs of players are case-sensitive.</summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData("Ann", true)]
    [InlineData("ann", false)]
    [InlineData("Bob", true)]
    public void ARuleCanApplyToCertainPlayers(string? playerId, bool isEnabled)
    {
        Config.Current = new Config(["/enable/trace/.*/memory/Ann, Bob"]);
        var logger = new Logger("any");
        Config.PlayerId = playerId;
        Assert.Equal(isEnabled, logger.IsEnabled(LogLevel.Info));
    }

    [Theory]
    [InlineData("/enable/loud/.*/console")]
    [InlineData("/enable/warn/(/console")]
    public void AnInvalidLineRejectsTheWholeConfiguration(string line)
    {
        var result = Config.Load(["/enable/warn/.*/console", line]);
        Assert.False(result.IsSuccessful);
        Assert.Equal(QLoggerLoadError.InvalidFormat, result.Error);
        Assert.Null(result.Config);
    }

    [Fact]
    public void RulesCanBeLoadedFromAFile()
    {
        var path = Path.Combine(Host.DataFolder, "log.txt");
        Assert.Equal(QLoggerLoadError.NotFound, Config.LoadFromFile(path).Error);

        File.WriteAllLines(path, ["/enable/warn/.*/console", "/disable/warn/noise/console"]);
        var result = Config.LoadFromFile(path);
        Assert.Equal(QLoggerLoadError.None, result.Error);
        Assert.Equal([true, false], result.Config!.LogConfigs.Select(rule => rule.Enable));
    }

    [Fact]
    public void LoggersKeepTheirAppendersWhenAnotherIsRemoved()
    {
        var remainingAppender = new MemoryAppender();

        // The names of appenders are trimmed and not case-sensitive.
        Config.RegisterAppender("Second ", remainingAppender);
        Config.Current = new Config(["/enable/trace/.*/second"]);
        var logger = new Logger("any");
        Assert.True(Config.UnRegisterAppender("MEMORY"));
        Assert.False(Config.UnRegisterAppender("memory"));

        logger.Info("still here");

        Assert.Single(remainingAppender.Lines);
        Assert.Same(remainingAppender, Config.GetAppender(0));
        Assert.Null(Config.GetAppender(1));
    }

    /// <summary>It is undefined which of the concurrent changes is the last, but every logger must use the same configuration.</summary>
    [Fact]
    public void LoggersUseTheLastOfManyConcurrentChanges()
    {
        string[] loggerNames = ["0", "1", "2", "3", "4"];
        var loggers = loggerNames.Select(static name => new Logger(name)).ToArray();
        var appender = new MemoryAppender();
        for (var attempt = 0; attempt < 50; attempt++)
        {
            Parallel.ForEach(loggerNames, name =>
            {
                Config.Current = new Config([$"/enable/{name}/.*/second"]);
                Config.UnRegisterAppender("second");
                Config.RegisterAppender("second", appender);
            });

            for (var i = 0; i < loggers.Length; i++)
            {
                var hasAppenders = Config.Current.GetAppenders(loggerNames[i], LogLevel.Trace) != 0;
                Assert.Equal(hasAppenders, loggers[i].IsEnabled(LogLevel.Trace));
            }
        }
    }

    [Fact]
    public void AtMost31AppendersCanBeRegistered()
    {
        var changeCount = 0;
        Config.OnConfigChanged += () => changeCount++;
        var registeredCount = Enumerable.Range(0, 40).Count(static i => Config.RegisterAppender($"number {i}", new MemoryAppender()));

        // The base class has already registered one appender.
        Assert.Equal(31 - 1, registeredCount);
        Assert.Equal(31 - 1, changeCount);
        Assert.False(Config.RegisterAppender("memory", Appender));
    }

    [Fact]
    public void RegisteringTheSameAppenderAgainChangesNothing()
    {
        var hasChanged = false;
        Config.OnConfigChanged += () => hasChanged = true;
        Assert.True(Config.RegisterAppender("memory", Appender));
        Assert.False(hasChanged);
    }

    [Fact]
    public void TheDefaultRulesLogInfoAndAboveToTheConsole()
    {
        Config.ClearAppenders();
        Config.Current = null;
        var logger = new Logger("any");
        Assert.False(logger.IsEnabled(LogLevel.Debug));
        Assert.True(logger.IsEnabled(LogLevel.Info));
        Assert.IsType<NexoConsoleAppender>(Config.GetAppender(0));
    }

    [Fact]
    public void RulesCanBeAddedAndRemoved()
    {
        var disablingRule = new Config.LogConfig(enable: false, LogLevel.Warn, "any", ["memory"], playerIds: null, safeMode: false);
        var logger = new Logger("any");
        Assert.True(Config.Current.AddLogConfig(disablingRule));
        Assert.False(Config.Current.AddLogConfig(disablingRule));
        Assert.False(logger.IsEnabled(LogLevel.Warn));

        Assert.True(Config.Current.RemoveLogConfig(disablingRule));
        Assert.False(Config.Current.RemoveLogConfig(disablingRule));
        Assert.True(logger.IsEnabled(LogLevel.Warn));
    }
}
