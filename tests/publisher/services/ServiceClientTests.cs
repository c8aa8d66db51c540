/*
 * Checks how the service client builds its headers and body, how it reacts if the gateway rejects
 * a session, and how it reports failed requests. A test starts a request, inspects LastAttempt,
 * answers it and then reads the result of the completed task. Short bodies reach the transport
 * during the call, but long ones are compressed on another thread, so those tests call RunUntil
 * before they look at the attempt. RejectRequest plays the part of the gateway, and
 * InterruptedServiceClient changes the session while a request is being created.
 */
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class ServiceClientTests : ServiceClientTestBase
{
    /// <summary>The header for the kind of device, which is an Android phone.</summary>
    private const string PhoneHeader = "client-id=3";

    /// <summary>The header for the player's social network. The test player is anonymous.</summary>
    private const string NetworkHeader = "network-id=24";

    /// <summary>
    /// The client sets these headers itself, so the values show which side wins: the content type
    /// can be replaced, the client ID cannot, and the app ID only in simple requests.
    /// </summary>
    private static readonly Dictionary<string, string> CustomHeaders = new()
    {
        ["app-id"] = "1",
        ["client-id"] = "1",
        ["Content-Type"] = "text/plain",
    };

    [Fact]
    public void ARequestContainsTheRequiredHeaders()
    {
        Services.SetSession(CreateSession());
        Services.SetQvAppLoadId(9);
        // The base URL ends with a slash and this path starts with one, but the URL must contain
        // only one of them.
        var task = Services.RequestString("/barn/eggs", WebMethod.Post, """{"a":1}""");
        Assert.Equal(BaseUrl + "barn/eggs", LastAttempt.Url);
        Assert.Equal("POST", LastAttempt.Method);
        Assert.Equal("""{"a":1}""", LastRequestBody);
        // The whole list is compared, so an additional header fails the test too. Ordinal sorting
        // puts upper case first, which is why "Qv-App-Load-Id" stands before "app-id".
        Assert.Equal(
            $"Authorization=token {TestToken} Content-Type=application/json Qv-App-Load-Id=9 "
                + $"app-id={TestAppId} {PhoneHeader} {NetworkHeader}",
            FormatLastHeaders());

        Respond(200, "[]");
        Assert.Equal("[]", task.Result.ResponseValue);
        Assert.False(task.Result.IsRetryable);
    }

    [Fact]
    public void OnlySomeHeadersCanBeReplaced()
    {
        // The cast selects the overload with a text body, since a plain null would also fit the
        // one with a map. No session is set, so the headers for the token and the network are
        // missing.
        Services.RequestString(TestPath, WebMethod.Get, (string?)null, overrideSession: null, overrideSettings: null, CustomHeaders);
        Assert.Equal($"Content-Type=text/plain app-id={TestAppId} {PhoneHeader}", FormatLastHeaders());

        // A simple request is not sent on behalf of the app, so its ID can be replaced.
        Services.SimpleRequestString(TestPath, WebMethod.Post, "{}", CustomHeaders);
        Assert.Equal($"Content-Type=text/plain app-id=1 {PhoneHeader}", FormatLastHeaders());
    }

    [Fact]
    public void TheBodyOfAGetRequestIsIgnored()
    {
        Services.RequestString(TestPath, WebMethod.Get, "ignored");
        Assert.Null(LastAttempt.SentBody);
    }

    [Fact]
    public void ARequestCanUseAnotherSession()
    {
        // The client has no session of its own here, so both the token and the network header must
        // come from the argument.
        Services.RequestString(TestPath, WebMethod.Get, (string?)null, CreateSession("other"), overrideSettings: null);
        Assert.Equal($"Authorization=token other app-id={TestAppId} {PhoneHeader} {NetworkHeader}", FormatLastHeaders());
    }

    [Fact]
    public void ARequestOfTheApplicationContainsNoPlayer()
    {
        Services.SetSession(CreateSession());
        // Called after SetSession, so that there is a player whose token and network header have
        // to disappear.
        Services.SetInternalAuth();
        Services.RequestString(TestPath, WebMethod.Get);
        Assert.Equal($"app-id={TestAppId} auth-type=app {PhoneHeader}", FormatLastHeaders());
    }

    [Fact]
    public void TheHeadersOfTheCallerAreNotModified()
    {
        var callerHeaders = new Dictionary<string, string>();
        Services.SetSession(CreateSession());
        Services.RequestString(TestPath, WebMethod.Get, (string?)null, overrideSession: null, overrideSettings: null, callerHeaders);
        Assert.Empty(callerHeaders);

        // The same dictionary is used again after the logout. If the first request had written its
        // token into it, the token would be sent here.
        Services.SetSession(null);
        Services.RequestString(TestPath, WebMethod.Get, (string?)null, overrideSession: null, overrideSettings: null, callerHeaders);
        Assert.DoesNotContain("Authorization", LastAttempt.Headers.Keys);
    }

    /// <summary>Only bodies of at least 512 characters are compressed.</summary>
    [Theory]
    [InlineData(511, true, false)]
    [InlineData(512, true, true)]
    [InlineData(600, false, false)]
    [InlineData(100_000, true, true)]
    public void LongBodiesAreCompressedIfThisMakesThemSmaller(int length, bool isRepetitive, bool isCompressed)
    {
        // Random text cannot be compressed.
        var random = new Random(1);
        // The fixed seed keeps the text the same in every run. The characters range from the space
        // up to "}", because the upper bound of Next is exclusive.
        var body = isRepetitive
            ? new string('a', length)
            : string.Concat(Enumerable.Range(0, length).Select(_ => (char)random.Next(' ', '~')));
        Services.RequestString(TestPath, WebMethod.Put, body);
        // A compressed request is sent only after another thread has done its work, so LastAttempt
        // may not exist yet. For short bodies the condition is true at the first check.
        RunUntil(() => Attempts.Count > 0);
        Assert.Equal(isCompressed ? "gzip" : null, LastAttempt.Headers.GetValueOrDefault("Content-Encoding"));
        Assert.Equal(body, LastRequestBody);
    }

    /// <summary>Errors that do not end the session raise no event.</summary>
    [Theory]
    [InlineData("zav.auth.EXPIRED", "", ZavError.AuthExpired)]
    [InlineData("zav.auth.invalidated", "", ZavError.AuthInvalidated)]
    [InlineData("zav.auth.networktokeninvalid", "", ZavError.NetworkTokenInvalid)]
    [InlineData("zav.auth.exception", "QIS.account.accountNotFound", ZavError.AuthException)]
    [InlineData("zav.auth.exception", "other", null)]
    [InlineData("zav.auth.userunknown", "", null)]
    public void AGatewayErrorRaisesSessionExpiredOnce(string category, string message, ZavError? expectedError)
    {
        // Both events write to one list, so a single comparison covers their order, number and
        // content.
        var events = new List<string>();
        Services.SessionExpired += (_, _) => events.Add("expired");
        Services.AuthenticationFailed += (_, args) => events.Add($"{args.ZavError} {args.ErrorMessage}");
        Services.SetSession(CreateSession());
        RejectRequest(Services.RequestString(TestPath, WebMethod.Get), category, message);
        // The second rejection of the same session must add nothing to the list.
        RejectRequest(Services.RequestString(TestPath, WebMethod.Get), category, message);
        // The first row, for example, expects "expired" followed by "AuthExpired " with a trailing
        // space, because its message is empty.
        Assert.Equal(expectedError == null ? [] : ["expired", $"{expectedError} {message}"], events);
        Assert.True(Services.HasUserAuth);
    }

    [Fact]
    public void AGatewayErrorOfARequestWithoutTheCurrentSessionRaisesNoEvent()
    {
        var hasRaisedEvent = false;
        Services.SessionExpired += (_, _) => hasRaisedEvent = true;
        Services.AuthenticationFailed += (_, _) => hasRaisedEvent = true;
        // No session exists yet, so there is none that could expire.
        RejectRequest(Services.RequestString(TestPath, WebMethod.Get));

        Services.SetSession(CreateSession());
        // This session has the same token and player as the current one but is a separate object.
        // An equal token is therefore not enough to raise the events.
        RejectRequest(Services.RequestString(TestPath, WebMethod.Get, (string?)null, CreateSession(), overrideSettings: null));
        RejectRequest(Services.SimpleRequestString(TestPath, WebMethod.Get));
        Assert.False(hasRaisedEvent);
    }

    /// <summary>A long body is compressed on another thread, so its request is sent only after the session has changed.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(100_000)]
    public void ARequestOfAnEarlierSessionDoesNotExpireTheCurrentSession(int bodyLength)
    {
        var isExpired = false;
        Services.SessionExpired += (_, _) => isExpired = true;
        Services.SetSession(CreateSession());
        // One character is sent at once with the old session. 100,000 characters are above the
        // compression limit, so that request is still being prepared when the session changes.
        var earlierRequest = Services.RequestString(TestPath, WebMethod.Post, new string('a', bodyLength));
        Services.SetSession(CreateSession("new"));
        // RejectRequest writes to LastAttempt, so the request must have been sent before.
        RunUntil(() => Attempts.Count > 0);
        RejectRequest(earlierRequest);
        Assert.False(isExpired);
    }

    /// <summary>Requests can be sent from any thread, so the session can change at any time.</summary>
    [Fact]
    public void ALoginDuringTheCreationOfARequestDoesNotExpireTheNewSession()
    {
        var isExpired = false;
        using var services = new InterruptedServiceClient(Client, Settings);
        services.SessionExpired += (_, _) => isExpired = true;
        services.SetSession(CreateSession("old"));
        // Assigned after the old session is set, so that the next read of the session, during
        // DoRequest, triggers the change.
        services.SessionRead = () => services.SetSession(CreateSession("new"));
        var request = services.DoRequest(
            TestPath, WebMethod.Get, (string?)null, overrideSession: null, overrideSettings: null, headers: null);
        // The request must go on with the session it read first, although the client has a new one
        // by now.
        Assert.Equal("token old", LastAttempt.Headers["Authorization"]);

        RejectRequest(request);
        Assert.False(isExpired);
    }

    [Fact]
    public void ARequestWithoutAResponseTimesOut()
    {
        var task = Services.RequestString(TestPath, WebMethod.Get);
        WaitForTimeout();
        Assert.Equal(TransportError.Timeout, task.Result.ErrorValue.ErrorType);
        Assert.True(task.Result.IsRetryable);
        Assert.Null(task.Result.Response);

        // The answer arrives after the task has completed and must not change its result.
        Respond(200, "late");
        Assert.False(task.Result.IsSuccessful);
    }

    [Fact]
    public void AResponseReceivedDuringAPauseIsNotATimeout()
    {
        var task = Services.RequestString(TestPath, WebMethod.Get);
        // Completes the attempt directly, so that the client can notice the response only in the
        // frames after the pause.
        LastAttempt.Complete(200, "eggs");
        LastAttempt.downloadProgress = 1;
        // The pause is longer than the timeout of ten seconds. A client that looked at the elapsed
        // time before the response would report a timeout.
        Host.PauseFor(TimeSpan.FromMinutes(1));
        Host.RunFrames();
        Assert.Equal("eggs", task.Result.ResponseValue);
    }

    /// <summary>
    /// Only the 503 is worth a retry. The last row has a successful status but no text, which the
    /// default settings treat as an error.
    /// </summary>
    [Theory]
    [InlineData(503, "HTTP/1.1 503", true, "Web request error.")]
    [InlineData(404, "HTTP/1.1 404", false, "Web request error.")]
    [InlineData(200, null, false, "Response text is null, which is not allowed by ServicesSettings.")]
    public void AFailedRequestIsAnInternalError(int status, string? errorMessage, bool isRetryable, string expectedMessage)
    {
        var task = Services.RequestString(TestPath, WebMethod.Get);
        Respond(status, text: null, errorMessage);
        Assert.Equal(TransportError.InternalError, task.Result.ErrorValue.ErrorType);
        Assert.Equal(isRetryable, task.Result.IsRetryable);
        Assert.Equal(expectedMessage, task.Result.ErrorInfo!.Message);
        Assert.Equal(status, task.Result.Response!.Status);
    }

    [Fact]
    public void EmptyResponsesCanBeAllowed()
    {
        // Starts from the existing settings, so the app ID and the dispatcher stay the same and
        // only the handling of null differs.
        var settings = new ServicesSettings.Builder(Settings) { AllowNullHttpResponses = true }.Build();
        using var services = new ServiceClient(Client, settings, new DeviceInfoDefault());
        var task = services.RequestString(TestPath, WebMethod.Get);
        Respond(204);
        Assert.True(task.Result.IsSuccessful);
        Assert.Null(task.Result.ResponseValue);
    }

    [Fact]
    public void ADisposedWebClientCausesAnError()
    {
        // Only the web client is disposed. The service client must turn this into an error result
        // instead of letting an exception escape.
        Client.Dispose();
        Assert.Equal(TransportError.InternalError, Services.RequestString(TestPath, WebMethod.Get).Result.ErrorValue.ErrorType);
    }

    /// <summary>In this test, every secret has the value "s3cret".</summary>
    [Fact]
    public void TraceLogsContainNoSecrets()
    {
        // Places the secret in a nested array, under several names and in JSON that is itself a
        // string value. The egg is harmless and must remain readable.
        const string Body = """
            {"egg":"white","external_logins":[{"secret":"s3cret"}],"pin":"s3cret","password":"s3cret","auth_code":"s3cret","more":"{\"token\":\"s3cret\"}"}
            """;
        // Has to be set before the request, or its trace messages would not be logged.
        MinimumLogLevel = LogLevel.Trace;
        Services.SetSession(CreateSession("s3cret"));
        var task = Services.RequestString("a?session_id=s3cret", WebMethod.Post, Body);
        LastAttempt.ResponseHeaders["Set-Cookie"] = "s3cret";
        LastAttempt.ResponseHeaders["Content-Type"] = "application/json; charset=utf-8";
        Respond(500, Body, "HTTP/1.1 500");

        // Extracting the response also logs the error.
        ServiceUtils.ExtractResponse(task.Result, errors: null, 0, 0, static _ => 1, static _ => 0);

        var curlCall = new ServiceClient.CurlCall(task.Result.Request!, Body);
        string[] loggedTexts = [.. LoggedMessages, task.Result.ToString(), curlCall.ToString()];
        // Makes sure that the request was logged at all, since the check for secrets would also
        // pass with an empty log.
        Assert.Contains(
            loggedTexts,
            static text => text.StartsWith("Request #0 - Service Call to a?session_id=[Redacted]: {", StringComparison.Ordinal));
        Assert.Contains("white", task.Result.ToString(), StringComparison.Ordinal);
        Assert.All(loggedTexts, static text => Assert.DoesNotContain("s3cret", text, StringComparison.Ordinal));
    }

    /// <summary>Responds to the last request as the gateway does if it rejects the session.</summary>
    private void RejectRequest(
        Task<ServiceClientResult<string>> task, string errorCategory = "zav.auth.expired", string errorMessage = "")
    {
        // The headers must be in place before Respond delivers the response. LastAttempt has to
        // belong to the given task, so the caller must not have sent another request since.
        LastAttempt.ResponseHeaders["ERROR-CATEGORY"] = errorCategory;
        LastAttempt.ResponseHeaders["ERROR-MESSAGE"] = errorMessage;
        Respond(403, "", "HTTP/1.1 403");
        RunUntil(() => task.IsCompletedSuccessfully);
        Assert.Equal(TransportError.InternalError, task.Result.ErrorValue.ErrorType);
    }

    private string FormatLastHeaders()
    {
        // A dictionary promises no order, so the headers are sorted to get a text that can be
        // compared.
        var sortedHeaders = LastAttempt.Headers.OrderBy(static header => header.Key, StringComparer.Ordinal);
        return string.Join(' ', sortedHeaders.Select(static header => $"{header.Key}={header.Value}"));
    }

    /// <summary>Runs an action once, immediately after the session has been read.</summary>
    private sealed class InterruptedServiceClient(WebClientBase webClient, ServicesSettings settings)
        : ServiceClient(webClient, settings, new DeviceInfoDefault())
    {
        public Action? SessionRead { get; set; }

        public override ServiceSession? Session
        {
            get
            {
                // Reads the session before the action runs and returns that value, so the caller
                // continues with the old session. The action is cleared before it is invoked, so
                // it runs only once even if it reads the session again.
                var session = base.Session;
                var action = SessionRead;
                SessionRead = null;
                action?.Invoke();
                return session;
            }
        }
    }
}
