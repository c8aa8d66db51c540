/*
 * Answers the request for a player's PIN with prepared responses and checks the outcome. A
 * response that can be read but has no PIN, like a failed connection, completes the task with an
 * error value, whereas content that cannot be parsed faults the task. Callers therefore have to
 * handle both. Each test sets a session, starts the request and then responds, after which the
 * task has ended.
 */
using Quenza.Core.JsonUtil;
using Quenza.Core.QLogger;
using Quenza.Qdk.Dodarido.Dedididaza;
using Quenza.Qdk.Dodarido.Dedididaza.Impl;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>Tests responses that the backend sends only in case of an error.</summary>
public class PinResponseTests : ServiceClientTestBase
{
    /// <summary>
    /// Stands in the result when the response brings no error code of its own; the code 7 in the
    /// last case below is passed on unchanged.
    /// </summary>
    private const int UnknownErrorCode = ComplianceServiceUtils.ClientSideErrorCodeUnknown;

    [Theory]
    [InlineData(0, null, "Cannot resolve destination host", UnknownErrorCode, ComplianceServiceErrorCategory.Unknown)]
    [InlineData(200, "null", null, UnknownErrorCode, ComplianceServiceErrorCategory.Unknown)]
    [InlineData(200, """{"status_code":0,"data":{"player_id":5}}""", null, UnknownErrorCode, ComplianceServiceErrorCategory.Unknown)]
    [InlineData(200, """{"status_code":0}""", null, UnknownErrorCode, ComplianceServiceErrorCategory.Unknown)]
    [InlineData(200, """{"error_data":{"code":7,"category":"Compliance.Player.Deleted"},"status_code":1}""", null, 7, ComplianceServiceErrorCategory.PlayerDeleted)]
    public void AnInvalidResponseBecomesAnError(
        int status, string? text, string? errorMessage, int expectedCode, ComplianceServiceErrorCategory expectedCategory)
    {
        Services.SetSession(CreateSession());
        var task = new ComplianceService(Services).PlayerGeneratePin();
        Respond(status, text, errorMessage);
        Assert.Equal(expectedCode, task.Result.ErrorValue.Code);
        Assert.Equal(expectedCategory, task.Result.ErrorValue.Category);
    }

    /// <summary>
    /// Incomplete JSON, a wrong outer type and a player id given as text lead to the same
    /// exception, also if the status is already an error.
    /// </summary>
    [Theory]
    [InlineData(200, "<html>")]
    [InlineData(200, "[]")]
    [InlineData(200, """{"status_code":0,"data":{"pin":7""")]
    [InlineData(200, """{"status_code":0,"data":{"player_id":"5","pin":"7"}}""")]
    [InlineData(503, """{"status_code":"?","data":[]}""")]
    public void AMalformedResponseFaultsTheTask(int status, string text)
    {
        Services.SetSession(CreateSession());
        var task = new ComplianceService(Services).PlayerGeneratePin();
        Respond(status, text);
        Assert.IsType<ParseException>(task.Exception!.InnerException);
    }

    [Fact]
    public void APinInAnUnexpectedFieldIsNotLogged()
    {
        // At the lowest level even the most detailed messages are captured, so the search for the
        // secret covers them too.
        MinimumLogLevel = LogLevel.Trace;
        Services.SetSession(CreateSession());
        var task = new ComplianceService(Services).PlayerGeneratePin();
        // The secret is placed at the top level, inside a nested list, inside JSON within a text,
        // and in the data. Only the last place supplies the result.
        Respond(
            200,
            """{"status_code":0,"pin":"s3cret","more":{"pins":[{"token":"s3cret","id":5}]},"text":"{\"pin\":\"s3cret\"}","data":{"pin":"s3cret","token":"s3cret"}}""");
        Assert.Equal("s3cret", task.Result.SuccessValue.Pin);
        Assert.Contains("Unknown key 'pin' in parsing ParseComplianceResponse with value '[Redacted]'", LoggedMessages);
        Assert.DoesNotContain(LoggedMessages, static line => line.Contains("s3cret", StringComparison.Ordinal));
    }
}
