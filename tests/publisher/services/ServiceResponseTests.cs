/*
 * Checks the path from a raw web response or a failed task to the typed result that callers of a
 * service see. The tests cover the envelope parser, the error category in the headers, the
 * detection of a missing connection and the status inside a response body. CreateFailedResult
 * builds a failed request with error headers, and ExtractNumber runs a task through
 * ExtractResponse with int.Parse as the parser. The responses are built in memory, and the outcome
 * is compared by error value and message.
 */
using Publisher.Tests.Kernel;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Xunit;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;

namespace Publisher.Tests.Services;

/// <summary>Tests how responses and transport errors become the results of a service.</summary>
public class ServiceResponseTests : PublisherTestBase
{
    /// <summary>The errors of a service. The values are the error codes in responses, but negative.</summary>
    public enum TestServiceError
    {
        Unknown = -1,
        Internal = -2,
        Payload = -5,
        PayloadAssign = -6,
        /// <summary>
        /// Code 407 in an error object ends up here by negation. Code -12 matches no member under
        /// either sign, so it is reported as Unknown with the code in the message.
        /// </summary>
        Late = -407,
    }

    /// <summary>The expected text contains the data or the error, the HTTP code and the status code of the envelope.</summary>
    [Theory]
    [InlineData("""{"success":true,"http_code":200,"status_code":3,"data":{"a":1}, "extra":0}""", "data {a:1} 200 3")]
    [InlineData("""{"data":null,"http_code":299}""", "data null 299 0")]
    [InlineData("""{"http_code":300,"data":1}""", "error none 300 0")]
    [InlineData("""{"http_code":404,"error_data":{"a":1}}""", "error {a:1} 404 0")]
    [InlineData("""{"http_code":"200","data":1}""", "error none 0 0")]
    [InlineData("[]", "none")]
    [InlineData("null", "none")]
    public void AnEnvelopeContainsDataOrAnError(string json, string expected)
    {
        // The HTTP code inside the envelope decides which of the two callbacks runs: 200 and 299
        // lead to the data reader, 300 and 404 to the error reader. The text "200" is not accepted
        // as a number, so the code stays 0 and the envelope counts as an error although it has
        // data. JSON that is not an object gives no envelope.
        var envelope = QuenzaServiceResponse<string, string>.Parse(
            new JsonReader(json), static reader => $"data {FormatValue(reader)}", static reader => $"error {FormatValue(reader)}");
        var result = envelope?.Result.Match(static data => data, static error => error);
        Assert.Equal(expected, envelope == null ? "none" : $"{result} {envelope.HttpCode} {envelope.StatusCode}");

        // The reader is null if the envelope lacks the field, which gives "none". A field that is
        // present with the value null still has a reader and gives "null". Quotes and ".0" are
        // removed so that the expected text does not depend on how a number is written, as
        // {"a":1.0} becomes {a:1}.
        static string FormatValue(JsonReader? reader) => reader == null
            ? "none"
            : Json.Serialize(reader.ReadObject()).Replace("\"", "", StringComparison.Ordinal).Replace(".0", "", StringComparison.Ordinal);
    }

    [Fact]
    public void AnEnvelopeIsReadFromAFailedRequest()
    {
        // The request itself failed, with status 400 from the helper, but its body still holds an
        // envelope with its own code 500. ParseQsr must read the body regardless of the failure.
        var failedResult = CreateFailedResult("", "", WebError.Status, """{"http_code":500,"error_data":7}""");
        var envelope = ServiceUtils.ParseQsr(failedResult, static _ => 0, static reader => reader!.ReadInt())!;
        // The data branch yields 0, so the 7 can only come from the error reader.
        Assert.Equal(7, envelope.Result.Match(static _ => 0, static errorCode => errorCode));
    }

    [Fact]
    public void AFailedRequestWithoutAResponseHasNoEnvelope()
    {
        // A timeout leaves no body to parse, so the result is null and neither callback matters.
        var failedResult = new ServiceClientResult<string>(TransportError.Timeout, request: null, response: null);
        Assert.Null(ServiceUtils.ParseQsr(failedResult, static _ => 0, static _ => 0));
    }

    /// <summary>The category in a response header can have any case. A category that is passed as text must be in lower case.</summary>
    [Theory]
    [InlineData("zav.auth.EXPIRED", ZavError.AuthExpired, ZavError.Undefined)]
    [InlineData("ZAV.x", ZavError.Undefined, ZavError.None)]
    [InlineData("zav.timeout", ZavError.Timeout, ZavError.Timeout)]
    [InlineData("other", ZavError.None, ZavError.None)]
    [InlineData(null, ZavError.None, ZavError.None)]
    public void GatewayErrorCategoriesAreParsed(string? category, ZavError expectedErrorOfResponse, ZavError expectedErrorOfText)
    {
        // A null category means that the header is absent, not empty. The name is in lower case
        // here and in upper case in CreateFailedResult, and it is found both ways.
        Dictionary<string, string> headers = category == null ? [] : new() { ["error-category"] = category };
        var response = new BasicWebResponse(403, text: null, bytes: null, headers);
        // For "ZAV.x" the header overload ignores the case, recognizes the prefix and reports
        // Undefined because the rest is unknown. The text overload does not recognize the prefix
        // and reports None. For "zav.auth.EXPIRED" both see the prefix, but only the header
        // overload recognizes the rest.
        Assert.Equal(expectedErrorOfResponse, ZavErrorUtils.GetZavError(response));
        Assert.Equal(expectedErrorOfText, ZavErrorUtils.GetZavError(category));
    }

    [Theory]
    [InlineData("zav.INVALID_PAYLOAD", "m", WebError.Status, TestServiceError.Payload, "m")]
    [InlineData("zav.INVALID_PAYLOAD_ASSIGN", "m", WebError.Status, TestServiceError.PayloadAssign, "m")]
    [InlineData("", "INVALID_PAYLOAD", WebError.Status, TestServiceError.Payload, "INVALID_PAYLOAD")]
    [InlineData("", "m", WebError.Status, TestServiceError.Unknown, "m")]
    [InlineData("", "m", WebError.NoInternet, TestServiceError.Internal, "Web request error.")]
    [InlineData("", "", WebError.Status, TestServiceError.Internal, "Web request error.")]
    public void ErrorHeadersDetermineTheError(
        string category, string message, WebError webError, TestServiceError expectedError, string expectedMessage)
    {
        // Both keys occur in INVALID_PAYLOAD_ASSIGN. The first matching key is used.
        var errorsByCategory = new Dictionary<string, object>
        {
            ["PAYLOAD_ASSIGN"] = TestServiceError.PayloadAssign,
            ["INVALID_PAYLOAD"] = TestServiceError.Payload,
        };
        // The category is searched for a known key, and the message serves as a fallback, as the
        // row with an empty category and the message INVALID_PAYLOAD shows. If neither has a key,
        // a message that came with a status error gives Unknown. Without a message, or if the
        // request never reached the Internet, the result is Internal with the text of the client.
        // The last callback hands the error back unchanged so that it can be inspected.
        var errorInfo = ServiceUtils.ExtractResponse(
            CreateFailedResult(category, message, webError),
            errorsByCategory,
            TestServiceError.Unknown,
            TestServiceError.Internal,
            static _ => null!,
            static errorInfo => errorInfo);
        Assert.Equal(expectedError, errorInfo.Error);
        Assert.Equal(expectedMessage, errorInfo.Message);
    }

    [Theory]
    [InlineData(WebError.NoDns, "", true)]
    [InlineData(WebError.Timeout, "", true)]
    [InlineData(WebError.UnknownError, "Gave up retrying after low-level network error: Cannot connect to destination host.", true)]
    [InlineData(WebError.UnknownError, "odd", false)]
    [InlineData(WebError.SslError, "", false)]
    public void AMissingConnectionIsDetected(WebError error, string message, bool isMissing)
    {
        using var request = new WebRequestManual(WebMethod.Get, "a", bytes: null);
        // NoDns and Timeout count by their kind alone, even with an empty message. UnknownError
        // counts only if its message is the known text about the destination host, so the wording
        // in the test data matters. SslError does not count, because a server was reached.
        var inner = new WebResult(request, response: null, isRetryable: true, error, message).ErrorInfo;
        Assert.Equal(isMissing, ServiceUtils.IsNetworkConnectionProblemOrInternetIsUnreachable(new ErrorInfo(error: null, "", inner)));

        // The web error is expected inside another error.
        Assert.False(ServiceUtils.IsNetworkConnectionProblemOrInternetIsUnreachable(inner));
    }

    [Theory]
    [InlineData("""{"status_code":0}""", null, "")]
    [InlineData("""{"status":3,"error":{"code":407,"message":"m"}}""", TestServiceError.Late, "m")]
    [InlineData("""{"status":3,"error_data":{"code":-12,"message":"m"}}""", TestServiceError.Unknown, "[Unknown Error Code: -12] m")]
    [InlineData("""{"status":3}""", TestServiceError.Internal, "Unable to parse error info")]
    [InlineData("{}", TestServiceError.Internal, "Unable to parse status/status_code from response data.")]
    public void TheStatusInTheResponseDeterminesTheError(string response, TestServiceError? expected, string message)
    {
        // The status may be called status or status_code, and the error object error or
        // error_data. Status 0 is a success. Status 3 with code 407 gives Late, while status 3
        // without an error object gives Internal, as does a response without a status.
        var task = Task.FromResult(new ServiceClientResult<Parameters>((Parameters)Json.Deserialize(response)!, null, null));
        var result = ServiceUtils.CheckIfResponseSuccessful(task, TestServiceError.Unknown, TestServiceError.Internal).Result;
        // A success has no error info, so the expected error is null and the missing message is
        // compared as an empty string.
        Assert.Equal(expected, result.ErrorInfo?.Error);
        Assert.Equal(message, result.ErrorInfo?.Message ?? "");
    }

    [Fact]
    public void ASuccessfulResponseIsParsed()
    {
        var task = Task.FromResult(new ServiceClientResult<string>("5", request: null, response: null));
        Assert.Equal(5, ExtractNumber(task).SuccessValue);
    }

    [Fact]
    public void EveryFailureBecomesAnErrorWithItsReason()
    {
        // The request succeeded here and int.Parse throws. The exception must not escape from the
        // task but become the Unknown error, whereas the three failures below never reach the
        // parser and become Internal.
        AssertError(
            Task.FromResult(new ServiceClientResult<string>("not a number", request: null, response: null)),
            TestServiceError.Unknown,
            "An exception occurred while parsing the response.");
        // This overload reports its own text. The overload with a table of categories passes on
        // "Web request error." for the same failed result.
        AssertError(
            Task.FromResult(CreateFailedResult("", "", WebError.Status)),
            TestServiceError.Internal,
            "ExtractResponse antecedent was not successful.");
        // FromCanceled throws if its token is not canceled yet, so the token is created in the
        // canceled state.
        AssertError(
            Task.FromCanceled<ServiceClientResult<string>>(new CancellationToken(canceled: true)),
            TestServiceError.Internal,
            "ExtractResponse antecedent was canceled.");
        AssertError(
            Task.FromException<ServiceClientResult<string>>(new IOException()),
            TestServiceError.Internal,
            "ExtractResponse antecedent was faulted.");

        static void AssertError(Task<ServiceClientResult<string>> task, TestServiceError expectedError, string expectedMessage)
        {
            var result = ExtractNumber(task);
            Assert.Equal(expectedError, result.ErrorInfo!.Error);
            Assert.Equal(expectedMessage, result.ErrorInfo.Message);
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlySuccessfulRequestsAreDisposed(bool isSuccessful)
    {
        // In the successful case the request is disposed by the extension method and again at the
        // end of this scope, so Dispose must tolerate a second call.
        using var request = new WebRequestManual(WebMethod.Get, "a", bytes: null);
        var result = isSuccessful
            ? new ServiceClientResult<string>("", request, response: null)
            : new ServiceClientResult<string>(TransportError.Timeout, request, response: null);
        // The extension method passes the result through, so the same object must come out and
        // callers can chain it.
        Assert.Same(result, Task.FromResult(result).CallbackDisposeRequestOnSuccess().Result);

        // A disposed request cannot be sent, so this attempt fails immediately.
        var isDisposed = request.Send().IsCompleted;
        // A request that was not disposed really starts an attempt here. That attempt must still
        // be pending at this point for the two cases to differ.
        Assert.Equal(isSuccessful, isDisposed);
    }

    /// <summary>
    /// Reading Result blocks until the task ends and would throw if it had failed, so this also
    /// proves that failures arrive as values and not as exceptions.
    /// </summary>
    private static Result<int, TestServiceError> ExtractNumber(Task<ServiceClientResult<string>> task) =>
        ServiceUtils.ExtractResponse(task, TestServiceError.Unknown, TestServiceError.Internal, int.Parse).Result;

    /// <summary>
    /// Builds the two layers that a failed request has: the web error with its response is wrapped
    /// as the inner error of a transport error. Both header names are set even for empty arguments,
    /// so an empty category means an empty header and not a missing one.
    /// </summary>
    private static ServiceClientResult<string> CreateFailedResult(string category, string message, WebError error, string text = "")
    {
        var headers = new Dictionary<string, string> { ["ERROR-CATEGORY"] = category, ["ERROR-MESSAGE"] = message };
        var response = new BasicWebResponse(400, text, bytes: null, headers);
        var inner = new WebResult(new WebRequestManual(WebMethod.Get, "a", bytes: null), response, isRetryable: false, error, "").ErrorInfo;
        return new ServiceClientResult<string>(TransportError.InternalError, request: null, response, "Web request error.", inner);
    }
}
