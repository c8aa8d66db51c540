using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

public class LoggerTests : LoggingTestBase
{
    private static readonly object FailingArgument = new ThrowingArgument();

    public static TheoryData<string, object?[], string> Messages => new()
    {
        { "as it {0} is {{}}", [], "as it {0} is {{}}" },
        { "{0} in {{braces}}", [1], "1 in {braces}" },
        { "no argument for {1}", [1], "no argument for {1}" },
        { "{0,4}|{1,-4}|{2:F2}", [1, 2, 1.5], "   1|2   |1.5" },
        { "{0} {1}", [null, FailingArgument], "(null) (exceptionThrown)" },
        { "{0}", [new List<object?> { 1, new[] { 2 } }], "[ { 1 } { [ { 2 } ] } ]" },
        { "{0}{1}", [Array.Empty<int>(), new Dictionary<string, int>()], "[ ][  ]" },
        { "{0}", [new Dictionary<string, object?> { ["a"] = 1, ["b"] = null }], "[ { a=1 }, { b=(null) } ]" },
        { "{0}", [new List<object> { 1, FailingArgument }], "[ { 1 } { (exceptionThrown) } ]" },
        { "{0}", [CreateCircularList()], "[ { 1 } { (exceptionThrown) } { (exceptionThrown) } ]" },
        { "{0}", [EnumerateChangingList()], "(exceptionThrown)" },
    };

    [Theory]
    [MemberData(nameof(Messages))]
    public void ArgumentsOfAnyTypeAreFormatted(string template, object?[] arguments, string expected)
    {
        Log<LoggerTests>.InfoParams(template, arguments);
        Assert.Equal((LogLevel.Info, "Publisher.Tests.Logging.LoggerTests", expected, null, null), Assert.Single(Appender.Lines));
    }

    [Fact]
    public void AHugeArgumentIsTruncated()
    {
        object doubled = 1;
        for (var i = 0; i < 18; i++)
        {
            doubled = new[] { doubled, new Dictionary<string, object> { ["again"] = doubled } };
        }

        Log<LoggerTests>.Info("{0}", doubled);
        Assert.InRange(Appender.Lines[0].Message.Length, 1000, 100_000);
    }

    [Fact]
    public void AnExceptionMissingInTheTemplateIsStillLogged()
    {
        var first = new InvalidOperationException("first");
        var second = new InvalidOperationException("second");
        Log<LoggerTests>.Error("failed", first);
        Log<LoggerTests>.Error("failed: {0}", first);
        Log<LoggerTests>.Error(first, "failed", second);

        Assert.Equal([first, null, first], Appender.Lines.Select(line => line.Exception));
        Assert.Equal(
            ["failed", $"failed: {first}", $"failed\nDetected exception in incorrectly formatted log:\n{second}\n"],
            Appender.Lines.Select(line => line.Message));
    }

    [Fact]
    public void ADeferredArgumentIsEvaluatedOnlyForAnEnabledLevel()
    {
        var calls = 0;
        Func<string> deferredText = () => $"call {++calls}";
        Config.Current = new Config(["/enable/warn/.*/memory"]);
        Log<LoggerTests>.Info("{0}", deferredText);
        Log<LoggerTests>.Warn("{0}", deferredText);
        Log<LoggerTests>.LogLevel((LogLevel)5, "{0}", [deferredText]);

        Assert.Equal("call 1", Assert.Single(Appender.Lines).Message);
    }

    [Fact]
    public void AnAppenderThatLogsOrThrowsAffectsNoOtherAppender()
    {
        var other = new MemoryAppender();
        Config.RegisterAppender("other", other);
        Config.Current = new Config(["/enable/trace/.*/memory,other"]);
        Appender.OnMessage = message =>
        {
            Log<LoggerTests>.Info("again " + message);
            throw new InvalidOperationException();
        };

        Log<LoggerTests>.Info("once");
        Log<LoggerTests>.Info("twice");
        Assert.Equal(["once", "twice"], other.Lines.Select(line => line.Message));
    }

    [Fact]
    public void TheStackTraceIsCapturedOnlyIfAnAppenderNeedsIt()
    {
        Appender.StackTraceLevel = LogLevel.Error;
        Config.SetPlayerId("somebody");
        Log<LoggerTests>.Warn("plain");
        Log<LoggerTests>.Error("deep");

        Assert.Null(Appender.Lines[0].StackTrace);
        Assert.Contains(nameof(TheStackTraceIsCapturedOnlyIfAnAppenderNeedsIt), Appender.Lines[1].StackTrace, StringComparison.Ordinal);
    }

    [Fact]
    public void ALoggerKeepsTheFactoryThatCreatedIt()
    {
        Log<LoggerTests>.Info("before");
        LoggerFactory.Instance = new FixedNameLoggerFactory();
        const string Complaint = "Attempting to set new LoggerFactory.Instance while one already exists";
        Assert.Equal([Complaint, Complaint], Appender.Lines.Skip(1).Select(line => line.Message));

        Appender.Lines.Clear();

        Log<LoggerTests>.Info("");
        Log<LoggerTests>.Info("old");
        Log<ThrowingArgument>.Info("new");
        Assert.Equal(["Publisher.Tests.Logging.LoggerTests", "renamed"], Appender.Lines.Select(line => line.Name));
    }

    [Fact]
    public void SamplingDecidesOncePerUser()
    {
        var sampler = new LogSampler(0.5, sampleByUser: true);
        Assert.False(sampler.IsSampled(null));

        var decisions = Enumerable.Range(0, 200)
            .Select(i => (First: sampler.IsSampled($"user {i}"), Second: sampler.IsSampled(null)))
            .ToList();
        Assert.All(decisions, decision => Assert.Equal(decision.First, decision.Second));
        Assert.InRange(decisions.Count(decision => decision.First), 60, 140);
    }

    private static List<object> CreateCircularList()
    {
        var list = new List<object> { 1 };
        list.Add(list);
        list.Add(list);
        return list;
    }

    private static IEnumerable<int> EnumerateChangingList()
    {
        var list = new List<int> { 1, 2 };
        foreach (var element in list)
        {
            list.Add(element);
            yield return element;
        }
    }

    private sealed class ThrowingArgument
    {
        public override string ToString() => throw new InvalidOperationException();
    }

    private sealed class FixedNameLoggerFactory : LoggerFactoryBase
    {
        public override LoggerBase ForName(string name) => new Logger("renamed");
    }
}
