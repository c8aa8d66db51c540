using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

public class ConfigTests : LoggingTestBase
{
    [Theory]
    [InlineData("Warn Error", "/enable/warn/.*/memory")]
    [InlineData("Info Warn Error", "|ENABLE|2|Tests$| Memory ,elsewhere")]
    [InlineData("Error", "/enable/trace/.*/memory", "/disable/warn/Config/memory")]
    [InlineData("Trace Debug Info Warn Error", "/enable/trace/.*/memory", "/disable/error/config/memory")]
    [InlineData("", "/enable/trace/.*/memory", "/ enable/error/.*/memory")]
    [InlineData("", "/enable/9/.*/memory", "", "/", null, "/enable/trace/.*")]
    [InlineData("", "/enable/trace/.*/memory/", "/enable/trace/.*/memory/Ann, Bob")]
    public void TheLastMatchingRuleApplies(string levels, params string?[] lines)
    {
        var config = Config.Load(lines).Config!;
        var enabledLevels = Enum.GetValues<LogLevel>().Where(level => config.GetAppenders(typeof(ConfigTests).FullName, level) == 1);
        Assert.Equal(levels, string.Join(' ', enabledLevels));
    }

    [Fact]
    public void ARuleCanApplyToCertainPlayers()
    {
        Config.Current = new Config(["/enable/trace/.*/memory/Ann, Bob"]);
        var logger = new Logger("any");
        Assert.Equal([false, true, false, true], new[] { null, "Ann", "ann", "Bob" }.Select(player =>
        {
            Config.PlayerId = player;
            return logger.IsEnabled(LogLevel.Info);
        }));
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
        var second = new MemoryAppender();
        Config.RegisterAppender("Second ", second);
        Config.Current = new Config(["/enable/trace/.*/second"]);
        var logger = new Logger("any");
        Assert.True(Config.UnRegisterAppender("MEMORY"));
        Assert.False(Config.UnRegisterAppender("memory"));

        logger.Info("still here");

        Assert.Single(second.Lines);
        Assert.Same(second, Config.GetAppender(0));
        Assert.Null(Config.GetAppender(1));
    }

    [Fact]
    public void LoggersUseTheLastOfManyConcurrentChanges()
    {
        var loggers = Enumerable.Range(0, 20).Select(i => (Name: $"{i}", Logger: new Logger($"{i}"))).ToArray();
        var second = new MemoryAppender();
        for (var round = 0; round < 50; round++)
        {
            Parallel.For(0, 8, i =>
            {
                Config.Current = new Config([$"/enable/{i % 5}/.*/second"]);
                Config.UnRegisterAppender("second");
                Config.RegisterAppender("second", second);
            });

            Assert.All(loggers, entry => Assert.Equal(
                Config.Current.GetAppenders(entry.Name, LogLevel.Trace) != 0, entry.Logger.IsEnabled(LogLevel.Trace)));
        }
    }

    [Fact]
    public void AtMost31AppendersCanBeRegistered()
    {
        var changes = 0;
        Config.OnConfigChanged += () => changes++;
        Assert.True(Config.RegisterAppender("memory", Appender));
        Assert.Equal(0, changes);

        var added = Enumerable.Range(0, 40).Count(i => Config.RegisterAppender($"number {i}", new MemoryAppender()));
        Assert.Equal(Config.MaxAppenders - 1, added);
        Assert.Equal(Config.MaxAppenders - 1, changes);
        Assert.False(Config.RegisterAppender("memory", Appender));
    }

    [Fact]
    public void TheDefaultRulesLogInfoAndAboveToTheConsole()
    {
        Config.ClearAppenders();
        Config.Current = null;
        var logger = new Logger("any");
        Assert.Equal([false, true], new[] { LogLevel.Debug, LogLevel.Info }.Select(logger.IsEnabled));
        Assert.IsType<NexoConsoleAppender>(Config.GetAppender(0));
    }

    [Fact]
    public void RulesCanBeAddedAndRemoved()
    {
        var rule = new Config.LogConfig(enable: false, LogLevel.Warn, "any", ["memory"], playerIds: null, safeMode: false);
        var logger = new Logger("any");
        Assert.True(Config.Current.AddLogConfig(rule));
        Assert.False(Config.Current.AddLogConfig(rule));
        Assert.False(logger.IsEnabled(LogLevel.Warn));
        Assert.True(Config.Current.RemoveLogConfig(rule));
        Assert.False(Config.Current.RemoveLogConfig(rule));
        Assert.True(logger.IsEnabled(LogLevel.Warn));
    }
}
