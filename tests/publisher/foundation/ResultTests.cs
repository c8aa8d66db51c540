/*
 * Checks how a Result describes, tracks, converts and combines the outcome of an operation. A
 * result holds either a success value or an ErrorInfo, and remembers whether its error has been
 * looked at. Some property reads therefore change its state, and the order of the assertions
 * matters. Creating an error also raises the static event AnyError, and reading the wrong side
 * logs a failed precondition.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class ResultTests : PublisherTestBase
{
    private static readonly ErrorInfo InnerError = new(error: null, "inner");

    /// <summary>
    /// The casts pick the overload: a null error object still creates error information with empty
    /// fields, while null information leaves nothing to print. Without a message, the text of the
    /// error is used, so Offline appears twice. A null message is taken from the inner error, but
    /// an empty one stays empty. In the last row the exception is described instead of the inner
    /// error, and its stack trace is empty because it was never thrown.
    /// </summary>
    public static TheoryData<Result, string> Texts => new()
    {
        { Result.Success(), "Success" },
        { Result<bool, TestError>.Success(true), "Success: True" },
        { Result.Error((object?)null), "Error: Error=, Message=." },
        { Result.Error((ErrorInfo?)null), "Error: " },
        { Result<TestError>.Error(TestError.Offline), "Error: Error=Offline, Message=Offline." },
        { Result.Error(error: null, "", InnerError), "Error: Error=, Message=.  Inner Error: \nError=, Message=inner." },
        { Result.Error(error: null, null, InnerError), "Error: Error=, Message=inner.  Inner Error: \nError=, Message=inner." },
        {
            Result<int, TestError>.Error(TestError.Offline, "offline", InnerError, new InvalidOperationException("why")),
            "Error: Error=Offline, Message=offline, Exception Type=System.InvalidOperationException, Exception Message=why, Stack Trace: "
        },
    };

    [Theory]
    [MemberData(nameof(Texts))]
    public void ToStringDescribesTheOutcome(Result result, string expected) => Assert.Equal(expected, result.ToString());

    [Fact]
    public void ReadingTheOutcomeOrTheErrorMarksItAsChecked()
    {
        var result = Result<int, TestError>.Error(TestError.Offline);
        // This read has a side effect: it marks the error as checked, which the next line relies
        // on.
        Assert.False(result.IsSuccessful);
        Assert.True(result.IsErrorChecked);

        // The mark must be cleared first, or the read of ErrorValue below would prove nothing. The
        // same instance is returned, so calls can be chained.
        Assert.Same(result, result.ResetErrorCheck());
        Assert.False(result.IsErrorChecked);

        Assert.Equal(TestError.Offline, result.ErrorValue);
        Assert.True(result.IsErrorChecked);
    }

    [Fact]
    public void PeekingAtTheOutcomeDoesNotMarkTheErrorAsChecked()
    {
        var result = Result<int, TestError>.Error(TestError.Offline);
        // Gives the same answer as IsSuccessful but leaves the mark alone, for code that only
        // observes a result.
        Assert.False(result.PeekSuccessful);
        Assert.False(result.IsErrorChecked);
    }

    /// <summary>
    /// Dropping an error counts as handling it, although neither the outcome nor the error has been
    /// read.
    /// </summary>
    [Fact]
    public void ADroppedErrorIsMarkedAsChecked() => Assert.True(ResultHelper.DropErrors(Result.Error("any"))!.IsErrorChecked);

    [Fact]
    public void ReadingTheWrongValueIsLoggedAndReturnsTheDefault()
    {
        var error = Result<int, TestError>.Error(TestError.Offline);
        var success = Result<int, TestError>.Success(5);
        // Reading the value of the wrong side does not throw. It fails a precondition, which is
        // logged, and yields the default: 0 for an int and None for the enum.
        Assert.Equal(0, error.SuccessValue);
        Assert.Equal(TestError.None, success.ErrorValue);
        // A read that fails must not count as handling the error, unlike a valid read of
        // ErrorValue.
        Assert.False(error.IsErrorChecked);
        Assert.False(success.IsErrorChecked);
        Assert.Equal(["Precondition Failed! Statement is not true.", "Precondition Failed! Statement is not false."], LoggedMessages);
    }

    /// <summary>A mapped error is a new result, but contains the same error information.</summary>
    [Fact]
    public void EveryNewErrorRaisesAnyErrorOnce()
    {
        var reportedErrors = new List<Result>();
        // The event is static and reports errors of every result type, so the handler is added
        // before the first error is created.
        Result.AnyError += (_, args) => reportedErrors.Add(args.Result);
        Result.Success();
        var error = Result<int, TestError>.Error(TestError.Offline, "offline");
        // The function is not called for an error. The success type changes from int to string,
        // which needs a new result, and so the event is raised a second time.
        var mappedError = error.Map(static value => $"{value}");

        Assert.Equal([error, mappedError], reportedErrors);
        Assert.Same(error.ErrorInfo, mappedError.ErrorInfo);
    }

    [Fact]
    public void ResultsCanBeMapped()
    {
        var success = Result<int, TestError>.Success(5);
        var error = Result<int, TestError>.Error(TestError.Offline, "offline");

        Assert.Equal("6", success.Map(static value => $"{value + 1}").SuccessValue);
        // The message follows the new error: "text" replaces the original "offline".
        Assert.Equal("text", error.MapError(static _ => "text").ErrorInfo!.Message);
        Assert.Equal("5", DescribeResult(success));
        Assert.Equal("Offline", DescribeResult(error));

        // Match takes a function for both outcomes and returns what the matching one gives, so a
        // caller cannot forget the error case.
        static string DescribeResult(Result<int, TestError> result) => result.Match(static value => $"{value}", static fault => $"{fault}");
    }

    [Fact]
    public void AFailedResultReturnsAReplacementValueOrThrows()
    {
        var success = Result<int, TestError>.Success(5);
        Assert.Equal(5, success.SuccessOrDefault());
        Assert.Equal(5, success.GetValueOrDefaultOnError());
        Assert.Equal(5, success.SuccessOrElse(7));

        var error = Result<int, TestError>.Error(TestError.Offline, "offline");
        Assert.Equal(0, error.SuccessOrDefault());
        Assert.Equal(0, error.GetValueOrDefaultOnError());
        Assert.Equal(7, error.SuccessOrElse(7));
        // The exception has a fixed message and does not repeat the message "offline" of the
        // error.
        Assert.Equal("Result was not successful.", Assert.Throws<InvalidOperationException>(() => error.SuccessOrThrow()).Message);
    }

    [Fact]
    public void ResultsCanBeCombined()
    {
        var success = Result<int, TestError>.Success(5);
        var error = Result<int, TestError>.Error(TestError.Offline, "offline");
        // And returns the second result only if the first is successful, while Or returns the
        // second only if the first has failed. The operands themselves are returned, not copies.
        Assert.Same(error, success.And(error));
        Assert.Same(error, error.And(success));
        Assert.Same(success, error.Or(success));
        Assert.Same(success, success.Or(error));
    }

    public enum TestError
    {
        /// <summary>
        /// The first member has the value 0, which makes it the default that a successful result
        /// returns as its error.
        /// </summary>
        None,
        Offline,
    }
}
