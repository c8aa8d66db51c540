using Publisher.Tests.Kernel;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class ResultTests : PublisherTestBase
{
    private static readonly ErrorInfo InnerError = new(error: null, "inner");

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
            Result<int, TestError>.Error(TestError.Offline, "m", InnerError, new InvalidOperationException("why")),
            "Error: Error=Offline, Message=m, Exception Type=System.InvalidOperationException, Exception Message=why, Stack Trace: "
        },
    };

    [Theory]
    [MemberData(nameof(Texts))]
    public void ToStringDescribesTheOutcome(Result result, string expected) => Assert.Equal(expected, result.ToString());

    [Fact]
    public void OnlyReadingTheOutcomeMarksItAsChecked()
    {
        var error = Result<int, TestError>.Error(TestError.Offline);
        Assert.False(error.PeekSuccessful);
        Assert.False(error.IsErrorChecked);
        Assert.False(error.IsSuccessful);
        Assert.True(error.IsErrorChecked);
        Assert.Same(error, error.ResetErrorCheck());
        Assert.False(error.IsErrorChecked);
        Assert.Equal(TestError.Offline, error.ErrorValue);
        Assert.True(error.IsErrorChecked);
        Assert.True(ResultHelper.DropErrors(Result.Error("any"))!.IsErrorChecked);
    }

    [Fact]
    public void ReadingTheWrongValueIsLoggedAndReturnsTheDefault()
    {
        var error = Result<int, TestError>.Error(TestError.Offline);
        var success = Result<int, TestError>.Success(5);
        Assert.Equal(0, error.SuccessValue);
        Assert.Equal(TestError.None, success.ErrorValue);
        Assert.False(error.IsErrorChecked);
        Assert.False(success.IsErrorChecked);
        Assert.Equal(["Precondition Failed! Statement is not true.", "Precondition Failed! Statement is not false."], LoggedMessages);
    }

    [Fact]
    public void EveryNewErrorRaisesAnyErrorOnce()
    {
        var reported = new List<Result>();
        Result.AnyError += (_, e) => reported.Add(e.Result);
        Result.Success();
        var error = Result<int, TestError>.Error(TestError.Offline, "m");
        var mapped = error.Map(value => $"{value}");

        Assert.Equal([error, mapped], reported);
        Assert.Same(error.ErrorInfo, mapped.ErrorInfo);
    }

    [Fact]
    public void ResultsCanBeMappedAndCombined()
    {
        var success = Result<int, TestError>.Success(5);
        var error = Result<int, TestError>.Error(TestError.Offline, "m");

        Assert.Equal("6", success.Map(value => $"{value + 1}").SuccessValue);
        Assert.Equal("text", error.MapError(_ => "text").ErrorInfo!.Message);
        Assert.Equal(["5", "Offline"], new[] { success, error }.Select(result => result.Match(value => $"{value}", fault => $"{fault}")));
        Assert.Equal([5, 0], [success.SuccessOrDefault(), error.SuccessOrDefault()]);
        Assert.Equal([5, 0], [success.GetValueOrDefaultOnError(), error.GetValueOrDefaultOnError()]);
        Assert.Equal([5, 7], [success.SuccessOrElse(7), error.SuccessOrElse(7)]);
        Assert.Same(error, success.And(error));
        Assert.Same(error, error.And(success));
        Assert.Same(success, error.Or(success));
        Assert.Same(success, success.Or(error));
        Assert.Equal("Result was not successful.", Assert.Throws<InvalidOperationException>(() => error.SuccessOrThrow()).Message);
    }

    public enum TestError
    {
        None,
        Offline,
    }
}
