/*
 * Checks that a failed precondition returns its message, passes it to a callback and logs it,
 * while a passed one costs no memory. Preconditions reports one check at a time as a
 * PreconditionsResult, and MultiPreconditions collects several and joins their messages up to a
 * limit. The logged messages are read from LoggedMessages, which the test class does not declare
 * itself.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.ErrorHandling;
using Xunit;

namespace Publisher.Tests.Foundation;

public class PreconditionsTests : PublisherTestBase
{
    private const string NotTrue = "Precondition Failed! Statement is not true.";
    /// <summary>
    /// The limit includes the three dots that mark a truncated message.
    /// </summary>
    private const int MaxMessageLength = 8192;

    /// <summary>
    /// The checks are delegates so that they run only after the test has registered its callback. A
    /// custom message follows the standard one after a space, and an empty one adds nothing, not
    /// even the space. Null arguments are formatted as empty text, so "{2}-{1}-{0}" with 1, "b" and
    /// null gives "-b-1". Without arguments, {0} receives the standard reason. Zero in a nullable
    /// struct counts as a value, and a single space is not an empty string.
    /// </summary>
    public static TheoryData<Func<PreconditionsResult>, string> Failures => new()
    {
        { () => Preconditions.True(false), NotTrue },
        { () => Preconditions.True(false, ""), NotTrue },
        { () => Preconditions.True(false, "gender not defined: {0}", 7), NotTrue + " gender not defined: 7" },
        { () => Preconditions.True(false, "{0}-{1}", 1, 2), NotTrue + " 1-2" },
        { () => Preconditions.True(false, "{2}-{1}-{0}", 1, "b", null), NotTrue + " -b-1" },
        { () => Preconditions.True(false, "why: {0}"), NotTrue + " why: Statement is not true." },
        { () => Preconditions.False(true), "Precondition Failed! Statement is not false." },
        { () => Preconditions.Null("x"), "Precondition Failed! Object is not null when it's supposed to be null." },
        {
            () => Preconditions.NotNull((string?)null, "name"),
            "Precondition Failed! Object is null when it's supposed to be not null. name"
        },
        { () => Preconditions.NullStruct<int>(0), "Precondition Failed! Nullable struct is not null when it's supposed to be null." },
        { () => Preconditions.NotNullStruct<int>(null), "Precondition Failed! Nullable struct is null when it's supposed to be not null." },
        {
            () => Preconditions.NullOrEmpty(" "),
            "Precondition Failed! String is not null or empty when it's supposed to be null or empty."
        },
        {
            () => Preconditions.NotNullOrEmpty("", "productId"),
            "Precondition Failed! String is null or empty when it's supposed to be not null or empty. productId"
        },
    };

    [Theory]
    [MemberData(nameof(Failures))]
    public void AFailedCheckIsReturnedReportedAndLogged(Func<PreconditionsResult> failingCheck, string expectedMessage)
    {
        var reportedMessages = new List<string>();
        // The callback has to be registered before the check runs, because a failure is reported
        // during the check itself.
        Preconditions.EnablePreconditionFailCallback(reportedMessages.Add);
        var result = failingCheck();
        // The result converts to bool, so a check can be used directly as a condition.
        Assert.False(result);
        Assert.Equal(expectedMessage, result.ErrorMessage);
        // Comparing with a list of one message also proves that the failure is reported only once.
        Assert.Equal([expectedMessage], reportedMessages);
        Assert.Equal([expectedMessage], LoggedMessages);
    }

    /// <summary>Formatting would allocate memory, and would throw an exception for the message "malformed {".</summary>
    [Fact]
    public void APassedCheckDoesNotFormatItsMessage()
    {
        var preconditions = new MultiPreconditions();
        // Passing the int arguments as objects would normally box them, and that would count as
        // allocated memory, just like formatting a message.
        Assert.Equal(0, Nexo.Tests.AllocatedMemory.Measure(() =>
        {
            // The collector is created again inside the lambda so that its construction is
            // measured too. The variable lives outside so that its state can be checked
            // afterwards.
            preconditions = new MultiPreconditions();
            preconditions.True(true, "malformed {", 1);
            preconditions.NotNullOrEmpty(" ", "{0}", 2, 3);
            preconditions.NotNull("", "text");
        }));
        Assert.True(preconditions.IsSuccessful);
        Assert.True(preconditions.AsPreconditionsResult());
        Assert.Empty(preconditions.ErrorMessage);
        Assert.Empty(LoggedMessages);
    }

    /// <summary>
    /// Up to 16 messages are joined by a semicolon and a line break. Further ones are only counted:
    /// with 19 failures, the messages 0 to 15 are listed, and the last line reports the other 3.
    /// </summary>
    [Theory]
    [InlineData(3, "0;\n1;\n2")]
    [InlineData(16, "0;\n1;\n2;\n3;\n4;\n5;\n6;\n7;\n8;\n9;\n10;\n11;\n12;\n13;\n14;\n15")]
    [InlineData(19, "0;\n1;\n2;\n3;\n4;\n5;\n6;\n7;\n8;\n9;\n10;\n11;\n12;\n13;\n14;\n15\n3 additional error messages not included")]
    public void SeveralFailuresAreCombinedUpToALimit(int failureCount, string expectedMessage)
    {
        var preconditions = new MultiPreconditions();
        for (var i = 0; i < failureCount; i++)
        {
            // A result that is created with a message represents a failure, so no real check has
            // to fail here.
            preconditions.CheckForFailure(new PreconditionsResult($"{i}"));
        }

        Assert.False(preconditions.IsSuccessful);
        Assert.Equal(expectedMessage, preconditions.ErrorMessage);
        Assert.Equal(expectedMessage, preconditions.AsPreconditionsResult().ErrorMessage);
    }

    /// <summary>
    /// A message of exactly 8192 characters is kept whole. With one more, the text is cut so that
    /// it still has 8192 characters including the dots, which leaves 8189 for the message.
    /// </summary>
    [Theory]
    [InlineData(MaxMessageLength, "xxx")]
    [InlineData(MaxMessageLength + 1, "...")]
    public void ALongFailureMessageIsTruncated(int length, string expectedEnd)
    {
        var preconditions = new MultiPreconditions();
        preconditions.CheckForFailure(new PreconditionsResult(new string('x', length)));
        Assert.Equal(MaxMessageLength, preconditions.ErrorMessage.Length);
        Assert.EndsWith(expectedEnd, preconditions.ErrorMessage, StringComparison.Ordinal);
    }
}
