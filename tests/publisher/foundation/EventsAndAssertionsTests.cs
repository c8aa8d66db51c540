using Publisher.Tests.Kernel;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Xunit;
using HardCheck = Quenza.Core.Util.Assert;

namespace Publisher.Tests.Foundation;

public class EventsAndAssertionsTests : PublisherTestBase
{
    public static TheoryData<Action, string> Failures => new()
    {
        { () => HardCheck.True(false), "Statement not true." },
        { () => HardCheck.True(false, "bad {0}", 3), "bad 3" },
        { () => HardCheck.False(true), "Statement not false." },
        { () => HardCheck.Null(1), "Object is not null, when it's supposed to be null." },
        { () => HardCheck.NotNull(null), "Object is null, when it's suppose to be not null." },
        { () => HardCheck.Equal(1, 2), "1 expected, but 2 actual." },
        { () => HardCheck.NotEqual(notExpected: null, null), " is equal to expected." },
        { () => HardCheck.Same(1, 1), "1 expected, but is not same as 1 actual." },
        { () => HardCheck.NotSame("a", "a"), "a expected, but is same as a actual." },
        { () => HardCheck.Fail(), "Should not reach this point." },
    };

    [Theory]
    [MemberData(nameof(Failures))]
    public void AFailedAssertionThrowsOrCallsTheCallback(Action check, string detail)
    {
        Assert.Equal("Assertion Failed! " + detail, Assert.Throws<AssertionException>(check).Message);

        var messages = new List<string>();
        HardCheck.EnableAssertCallback(failure => messages.Add(failure.Message));
        check();
        Assert.Equal(["Assertion Failed! " + detail], messages);
    }

    [Fact]
    public void AnExceptionInASubscriberDoesNotStopTheOthers()
    {
        var events = new List<string>();
        Action<int>? subscribers = number => events.Add($"first {number}");
        subscribers += _ => throw new InvalidOperationException("boom");
        subscribers += number => events.Add($"third {number}");
        var log = LoggerFactory.Instance.ForName("any");

        subscribers.SafeInvoke(log, 5);
        Assert.Equal(["first 5", "third 5"], events);

        var line = Assert.Single(TakeLoggedMessages());
        Assert.StartsWith("Encountered exception in event handler: ", line, StringComparison.Ordinal);
        Assert.EndsWith(". (boom)", line, StringComparison.Ordinal);

        subscribers.SafeInvoke(log: null, 6);
        ((EventHandler?)null).SafeInvoke(log, this, EventArgs.Empty);
        Assert.Equal(2, events.Count);
        Assert.Equal(["Precondition Failed! Object is null when it's supposed to be not null. log"], LoggedMessages);
    }
}
