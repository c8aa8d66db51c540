/*
 * Follows messages from the static Log<T> entry points through formatting and level checks to the
 * appenders. Most tests log something and then inspect Appender.Lines, the record kept by the base
 * class. Arguments that cannot be formatted must turn into a marker in the text, and an appender
 * that throws must not disturb the caller. Loggers stay attached to their type argument, so the
 * factory tests depend on which Log<T> has been used before. The sampler test stands apart and
 * uses no appender.
 */
using Quenza.Core.QLogger;
using Xunit;

namespace Publisher.Tests.Logging;

public class LoggerTests : LoggingTestBase
{
    /// <summary>
    /// Formatting calls its ToString, which throws, so "(exceptionThrown)" is expected in its
    /// place.
    /// </summary>
    private static readonly object FailingArgument = new ThrowingArgument();

    /// <summary>Each entry has a template, its arguments and the resulting text.</summary>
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

    /// <summary>
    /// Without arguments the template is left as it is, so "{{}}" keeps its double braces; with
    /// arguments they are reduced to single ones. A placeholder without an argument leaves the
    /// entire template unformatted. A failing element costs only its own text, but a failing
    /// enumeration costs that of the whole argument.
    /// </summary>
    [Theory]
    [MemberData(nameof(Messages))]
    public void ArgumentsOfAnyTypeAreFormatted(string template, object?[] arguments, string expected)
    {
        Log<LoggerTests>.InfoParams(template, arguments);
        // The two nulls are the exception and the stack trace.
        Assert.Equal((LogLevel.Info, "Publisher.Tests.Logging.LoggerTests", expected, null, null), Assert.Single(Appender.Lines));
    }

    [Fact]
    public void AHugeArgumentIsTruncated()
    {
        // The text of the argument doubles with each level.
        object nestedArgument = 1;
        // Each level refers to the previous one twice, so 18 levels repeat the innermost value
        // 2^18 = 262,144 times. Without a limit, the text would far exceed the upper bound checked
        // below.
        for (var level = 0; level < 18; level++)
        {
            nestedArgument = new[] { nestedArgument, new Dictionary<string, object> { ["again"] = nestedArgument } };
        }

        Log<LoggerTests>.Info("{0}", nestedArgument);
        Assert.InRange(Appender.Lines[0].Message.Length, 1000, 100_000);
    }

    [Fact]
    public void AnExceptionMissingInTheTemplateIsStillLogged()
    {
        var exception = new InvalidOperationException("first");
        // No placeholder uses the exception, so it moves to the Exception property of the line
        // instead of being lost.
        Log<LoggerTests>.Error("failed", exception);
        Assert.Equal("failed", Appender.Lines[0].Message);
        Assert.Same(exception, Appender.Lines[0].Exception);

        // Here {0} consumes the exception. It appears in the text and is not reported a second
        // time.
        Log<LoggerTests>.Error("failed: {0}", exception);
        Assert.Equal($"failed: {exception}", Appender.Lines[1].Message);
        Assert.Null(Appender.Lines[1].Exception);

        var secondException = new InvalidOperationException("second");
        // The Exception property is already taken by the first argument, so the unused second
        // exception is appended to the text.
        Log<LoggerTests>.Error(exception, "failed", secondException);
        Assert.Equal($"failed\nDetected exception in incorrectly formatted log:\n{secondException}\n", Appender.Lines[2].Message);
        Assert.Same(exception, Appender.Lines[2].Exception);
    }

    [Fact]
    public void ADeferredArgumentIsEvaluatedOnlyForAnEnabledLevel()
    {
        // The defined levels run from Trace = 0 to Error = 4, so 5 lies just above them.
        const LogLevel UndefinedLevel = (LogLevel)5;
        var evaluationCount = 0;
        Func<string> deferredText = () =>
        {
            evaluationCount++;
            return "deferred";
        };
        Config.Current = new Config(["/enable/warn/.*/memory"]);
        Log<LoggerTests>.Info("{0}", deferredText);
        // Although 5 is higher than Warn, no rule enables it, and the delegate must not be called.
        Log<LoggerTests>.LogLevel(UndefinedLevel, "{0}", [deferredText]);
        Assert.Equal(0, evaluationCount);

        Log<LoggerTests>.Warn("{0}", deferredText);
        Assert.Equal(1, evaluationCount);
        Assert.Equal("deferred", Assert.Single(Appender.Lines).Message);
    }

    [Fact]
    public void AnAppenderThatLogsOrThrowsAffectsNoOtherAppender()
    {
        var otherAppender = new MemoryAppender();
        Config.RegisterAppender("other", otherAppender);
        Config.Current = new Config(["/enable/trace/.*/memory,other"]);
        Appender.OnMessage = static message =>
        {
            // Logging from within an appender must not reach any appender, so "again first" is
            // missing from the expected list.
            Log<LoggerTests>.Info("again " + message);
            throw new InvalidOperationException();
        };

        Log<LoggerTests>.Info("first");
        // Arrives even though the appender threw during the first message, so the block on nested
        // messages does not outlast the exception.
        Log<LoggerTests>.Info("second");
        Assert.Equal(["first", "second"], otherAppender.Lines.Select(static line => line.Message));
    }

    [Fact]
    public void TheStackTraceIsCapturedOnlyIfAnAppenderNeedsIt()
    {
        Appender.StackTraceLevel = LogLevel.Error;
        Log<LoggerTests>.Warn("without a stack trace");
        Log<LoggerTests>.Error("with a stack trace");

        Assert.Null(Appender.Lines[0].StackTrace);
        // The trace must reach back to the code that logged the message, not just cover the
        // logger's own methods.
        Assert.Contains(nameof(TheStackTraceIsCapturedOnlyIfAnAppenderNeedsIt), Appender.Lines[1].StackTrace, StringComparison.Ordinal);
    }

    [Fact]
    public void ALoggerKeepsTheFactoryThatCreatedIt()
    {
        // Makes sure that the logger for this type exists before the factory is replaced.
        Log<LoggerTests>.Info("created before the change");
        LoggerFactory.Instance = new FixedNameLoggerFactory();
        // Replacing the factory logs messages itself, which would otherwise appear in the expected
        // names.
        Appender.Lines.Clear();

        Log<LoggerTests>.Info("old logger");
        // This type argument must not be used for logging in another test, or its logger could
        // already exist and would keep its old name.
        Log<ThrowingArgument>.Info("new logger");
        Assert.Equal(["Publisher.Tests.Logging.LoggerTests", "renamed"], Appender.Lines.Select(static line => line.Name));
    }

    [Fact]
    public void ReplacingTheLoggerFactoryIsLoggedByBothFactories()
    {
        const string ExpectedMessage = "Attempting to set new LoggerFactory.Instance while one already exists";
        LoggerFactory.Instance.ForName("any");
        LoggerFactory.Instance = new FixedNameLoggerFactory();
        Assert.Equal([ExpectedMessage, ExpectedMessage], Appender.Lines.Select(static line => line.Message));
    }

    [Fact]
    public void AnEmptyMessageIsNotLogged()
    {
        Log<LoggerTests>.Info("");
        Assert.Empty(Appender.Lines);
    }

    /// <summary>Without a user ID, the sampler repeats the decision for the last user.</summary>
    [Fact]
    public void SamplingDecidesOncePerUser()
    {
        var sampler = new LogSampler(0.5, sampleByUser: true);
        // No user has been seen yet, so there is no decision to repeat and the answer is false.
        Assert.False(sampler.IsSampled(null));

        var sampledCount = 0;
        for (var i = 0; i < 200; i++)
        {
            var isSampled = sampler.IsSampled($"user {i}");
            Assert.Equal(isSampled, sampler.IsSampled(null));
            sampledCount += isSampled ? 1 : 0;
        }

        // About half of the users are sampled.
        Assert.InRange(sampledCount, 60, 140);
    }

    /// <summary>
    /// The list contains itself twice, and each of the two references must be cut off separately
    /// instead of recursing without end.
    /// </summary>
    private static List<object> CreateCircularList()
    {
        var list = new List<object> { 1 };
        list.Add(list);
        list.Add(list);
        return list;
    }

    /// <summary>Throws an exception after the first element, because the list has changed.</summary>
    private static IEnumerable<int> EnumerateChangingList()
    {
        var list = new List<int> { 1, 2 };
        foreach (var element in list)
        {
            // The enumerator notices the change only when it moves on, so 1 is still returned
            // before the exception. The expected text shows that this partial result is discarded.
            list.Add(element);
            yield return element;
        }
    }

    /// <summary>
    /// Serves both as an argument that cannot be formatted and as a type whose logger is first
    /// created in the factory test. Being private, it cannot be used by other test classes.
    /// </summary>
    private sealed class ThrowingArgument
    {
        public override string ToString() => throw new InvalidOperationException();
    }

    private sealed class FixedNameLoggerFactory : LoggerFactoryBase
    {
        /// <summary>
        /// Ignores the requested name, so the name in a recorded line reveals which factory created
        /// the logger.
        /// </summary>
        public override LoggerBase ForName(string name) => new Logger("renamed");
    }
}
