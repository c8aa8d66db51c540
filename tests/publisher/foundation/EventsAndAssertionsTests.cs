/*
 * Checks the library's assertion class, here called QuenzaAssert, and the SafeInvoke extension
 * methods that raise events. A failed assertion throws by default, but is passed to a callback
 * once one is enabled. SafeInvoke calls the subscribers and turns their exceptions into log
 * messages, which the tests read from the inherited LoggedMessages.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Xunit;
using QuenzaAssert = Quenza.Core.Util.Assert;

namespace Publisher.Tests.Foundation;

public class EventsAndAssertionsTests : PublisherTestBase
{
    /// <summary>
    /// Some entries depend on object identity. Same(1, 1) fails because each 1 is boxed into its
    /// own object, while NotSame("a", "a") fails because equal string literals are one object. For
    /// NotEqual, null is formatted as empty text, so the details begin with a space.
    /// </summary>
    public static TheoryData<Action, string> Failures => new()
    {
        { () => QuenzaAssert.True(false), "Statement not true." },
        { () => QuenzaAssert.True(false, "bad {0}", 3), "bad 3" },
        { () => QuenzaAssert.False(true), "Statement not false." },
        { () => QuenzaAssert.Null(1), "Object is not null, when it's supposed to be null." },
        { () => QuenzaAssert.NotNull(null), "Object is null, when it's suppose to be not null." },
        { () => QuenzaAssert.Equal(1, 2), "1 expected, but 2 actual." },
        { () => QuenzaAssert.NotEqual(notExpected: null, null), " is equal to expected." },
        { () => QuenzaAssert.Same(1, 1), "1 expected, but is not same as 1 actual." },
        { () => QuenzaAssert.NotSame("a", "a"), "a expected, but is same as a actual." },
        { () => QuenzaAssert.Fail(), "Should not reach this point." },
    };

    [Theory]
    [MemberData(nameof(Failures))]
    public void AFailedAssertionThrowsAnExceptionOrCallsTheCallback(Action failingCheck, string expectedDetails)
    {
        var expectedMessage = "Assertion Failed! " + expectedDetails;
        // This has to come before the callback is enabled, since afterwards the same check no
        // longer throws.
        Assert.Equal(expectedMessage, Assert.Throws<AssertionException>(failingCheck).Message);

        var reportedMessages = new List<string>();
        QuenzaAssert.EnableAssertCallback(failure => reportedMessages.Add(failure.Message));
        // If the check still threw, the exception would fail the test at this point.
        failingCheck();
        Assert.Equal([expectedMessage], reportedMessages);
    }

    [Fact]
    public void AnExceptionInASubscriberDoesNotStopTheOthers()
    {
        var calls = new List<string>();
        Action<int>? subscribers = number => calls.Add($"first {number}");
        // The failing subscriber is in the middle, so the test shows that the one before it and
        // the one after it are both called.
        subscribers += static _ => throw new InvalidOperationException("boom");
        subscribers += number => calls.Add($"third {number}");

        subscribers.SafeInvoke(LoggerFactory.Instance.ForName("any"), 5);
        Assert.Equal(["first 5", "third 5"], calls);

        var loggedMessage = Assert.Single(LoggedMessages);
        // Start and end are compared separately, which leaves the text between them open. The end
        // holds the message of the exception in parentheses.
        Assert.StartsWith("Encountered exception in event handler: ", loggedMessage, StringComparison.Ordinal);
        Assert.EndsWith(". (boom)", loggedMessage, StringComparison.Ordinal);
    }

    [Fact]
    public void AnEventIsNotRaisedWithoutALogger()
    {
        var isRaised = false;
        Action<int> subscriber = _ => isRaised = true;
        // The missing logger is reported as a failed precondition in the log. The caller gets no
        // exception, but the subscriber is not called either.
        subscriber.SafeInvoke(log: null, 6);
        Assert.False(isRaised);
        Assert.Equal(["Precondition Failed! Object is null when it's supposed to be not null. log"], LoggedMessages);
    }

    [Fact]
    public void AnEventWithoutSubscribersCanBeRaised()
    {
        // A delegate without subscribers is null. The call below still works because SafeInvoke is
        // an extension method, which receives the null as an argument.
        EventHandler? subscribers = null;
        subscribers.SafeInvoke(LoggerFactory.Instance.ForName("any"), this, EventArgs.Empty);
        Assert.Empty(LoggedMessages);
    }
}
