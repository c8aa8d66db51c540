using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

public class LoggerTests : LoggingTest
{
    private static readonly object Broken = new Thrower();

    public static TheoryData<string, object?[], string> Messages => new()
    {
        { "as it {0} is {{}}", [], "as it {0} is {{}}" },
        { "{0} in {{braces}}", [1], "1 in {braces}" },
        { "no argument for {1}", [1], "no argument for {1}" },
        { "{0,4}|{1,-4}|{2:F2}", [1, 2, 1.5], "   1|2   |1.5" },
        { "{0} {1}", [null, Broken], "(null) (exceptionThrown)" },
        { "{0}", [new List<object?> { 1, new[] { 2 } }], "[ { 1 } { [ { 2 } ] } ]" },
        { "{0}{1}", [Array.Empty<int>(), new Dictionary<string, int>()], "[ ][  ]" },
        { "{0}", [new Dictionary<string, object?> { ["a"] = 1, ["b"] = null }], "[ { a=1 }, { b=(null) } ]" },
        { "{0}", [new List<object> { 1, Broken }], "[ { 1 } { (exceptionThrown) } ]" },
        { "{0}", [Endless()], "[ { 1 } { (exceptionThrown) } { (exceptionThrown) } ]" },
        { "{0}", [Changed()], "(exceptionThrown)" },
    };

    [Theory]
    [MemberData(nameof(Messages))]
    public void ArgumentsOfAnyKindBecomeText(string template, object?[] arguments, string expected)
    {
        Log<LoggerTests>.InfoParams(template, arguments);
        Assert.Equal((LogLevel.Info, "Publisher.Tests.Logging.LoggerTests", expected, null, null), Assert.Single(Memory.Lines));
    }

    [Fact]
    public void AnArgumentThatGrowsWithoutEndIsCutOff()
    {
        object doubled = 1;
        for (var i = 0; i < 18; i++)
        {
            doubled = new[] { doubled, new Dictionary<string, object> { ["again"] = doubled } };
        }

        Log<LoggerTests>.Info("{0}", doubled);
        Assert.InRange(Memory.Lines[0].Message.Length, 1000, 100_000);
    }

    [Fact]
    public void AnExceptionThatTheTemplateDoesNotNameIsNotLost()
    {
        var first = new InvalidOperationException("first");
        var second = new InvalidOperationException("second");
        Log<LoggerTests>.Error("failed", first);
        Log<LoggerTests>.Error("failed: {0}", first);
        Log<LoggerTests>.Error(first, "failed", second);

        Assert.Equal([first, null, first], Memory.Lines.Select(line => line.Exception));
        Assert.Equal(
            ["failed", $"failed: {first}", $"failed\nDetected exception in incorrectly formatted log:\n{second}\n"],
            Memory.Lines.Select(line => line.Message));
    }

    [Fact]
    public void ADeferredArgumentIsComputedOnlyForALevelThatIsTaken()
    {
        var calls = 0;
        Func<string> costly = () => $"call {++calls}";
        Config.Current = new Config(["/enable/warn/.*/memory"]);
        Log<LoggerTests>.Info("{0}", costly);
        Log<LoggerTests>.Warn("{0}", costly);
        Log<LoggerTests>.LogLevel((LogLevel)5, "{0}", [costly]);

        Assert.Equal("call 1", Assert.Single(Memory.Lines).Message);
    }

    [Fact]
    public void WhatAnAppenderLogsOrThrowsTouchesNeitherTheCallerNorOtherAppenders()
    {
        var other = new MemoryAppender();
        Config.RegisterAppender("other", other);
        Config.Current = new Config(["/enable/trace/.*/memory,other"]);
        Memory.OnMessage = message =>
        {
            Log<LoggerTests>.Info("again " + message);
            throw new InvalidOperationException();
        };

        Log<LoggerTests>.Info("once");
        Log<LoggerTests>.Info("twice");
        Assert.Equal(["once", "twice"], other.Lines.Select(line => line.Message));
    }

    [Fact]
    public void TheCallStackIsCapturedOnlyWhereAnAppenderWantsIt()
    {
        Memory.StackTracesOf = LogLevel.Error;
        Config.SetPlayerId("somebody");
        Log<LoggerTests>.Warn("plain");
        Log<LoggerTests>.Error("deep");

        Assert.Null(Memory.Lines[0].StackTrace);
        Assert.Contains(nameof(TheCallStackIsCapturedOnlyWhereAnAppenderWantsIt), Memory.Lines[1].StackTrace, StringComparison.Ordinal);
    }

    [Fact]
    public void ALoggerStaysWithTheFactoryThatMadeIt()
    {
        Log<LoggerTests>.Info("before");
        LoggerFactory.Instance = new Renamer();
        const string Complaint = "Attempting to set new LoggerFactory.Instance while one already exists";
        Assert.Equal([Complaint, Complaint], Memory.Lines.Skip(1).Select(line => line.Message));
        Memory.Lines.Clear();

        Log<LoggerTests>.Info("");
        Log<LoggerTests>.Info("old");
        Log<Thrower>.Info("new");
        Assert.Equal(["Publisher.Tests.Logging.LoggerTests", "renamed"], Memory.Lines.Select(line => line.Name));
    }

    [Fact]
    public void SamplingByUserDecidesOnceForEachUser()
    {
        var sampler = new LogSampler(0.5, true);
        Assert.False(sampler.IsSampled(null));
        var decisions = Enumerable.Range(0, 200)
            .Select(i => (First: sampler.IsSampled($"user {i}"), Second: sampler.IsSampled(null)))
            .ToList();
        Assert.All(decisions, decision => Assert.Equal(decision.First, decision.Second));
        Assert.InRange(decisions.Count(decision => decision.First), 60, 140);
    }

    private static List<object> Endless()
    {
        var list = new List<object> { 1 };
        list.Add(list);
        list.Add(list);
        return list;
    }

    private static IEnumerable<int> Changed()
    {
        var list = new List<int> { 1, 2 };
        foreach (var element in list)
        {
            list.Add(element);
            yield return element;
        }
    }

    private sealed class Thrower
    {
        public override string ToString() => throw new InvalidOperationException();
    }

    private sealed class Renamer : LoggerFactoryBase
    {
        public override LoggerBase ForName(string name) => new Logger("renamed");
    }
}
