/*
 * Sends experiment requests through a service client with a controlled web client beneath it, then
 * checks the exact request, the conversion of errors and the retries. The constructor sets a
 * session, because a request without one waits and is not sent. A test either inspects LastAttempt
 * after the call, answers it with Respond, or lets time pass so that it runs into its timeout.
 */
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>Tests experiment requests, including responses that the real backend never sends.</summary>
public class ExperimentRequestTests : ServiceClientTestBase
{
    private readonly PallixService _pallix;

    public ExperimentRequestTests()
    {
        // Works through the shared Services, so the session set on the next line, or changed later
        // by a test, applies to its requests.
        _pallix = new PallixService(Services, Settings, new DeviceInfoDefault());
        Services.SetSession(CreateSession());
    }

    [Fact]
    public void ARequestContainsTheAppAndThePlayer()
    {
        // The task is ignored because only the outgoing request matters here; it is never
        // answered.
        _pallix.Assignments(["seeds"], attributes: null);
        Assert.Equal($"{BaseUrl}optimize/v3/assignments", LastAttempt.Url);
        // The text is split only for reading, and its line break is removed before the comparison.
        // The whole body must match, including the order of its properties, and optional values
        // that were not given must be absent.
        Assert.Equal(
            $$"""
            {"appId":"{{TestAppId}}","clientId":{{(int)ClientId.AndroidPhone}},"debug":false,"qid":"{{TestPlayerId}}",
            "assignments":[{"experiment":"seeds"}],"environment":"production","includeGamewideExperiments":false,"attributes":null}
            """.ReplaceLineEndings(""),
            LastRequestBody);
    }

    [Fact]
    public void OptionalValuesAreAddedToARequest()
    {
        _pallix.Assignments(
            ["seeds"],
            new Dictionary<string, string> { ["level"] = "3" },
            user: null,
            PallixEnvironment.Staging,
            includeGamewideExperiments: true,
            appId: "9",
            Snid.Facebook,
            userId: "f",
            clientIp: "1.2.3.4",
            includeEventPayload: false);
        // Compares only the end of the body, from the attributes on. The network is sent as its
        // number, so Facebook becomes 1.
        Assert.EndsWith(
            "\"attributes\":{\"level\":\"3\"},\"includeEventPayload\":false,\"snId\":1,\"userId\":\"f\",\"client-ip\":\"1.2.3.4\"}",
            LastRequestBody, StringComparison.Ordinal);
    }

    /// <summary>
    /// The status is 200 in each case, so the error comes from the body alone. Only a known name is
    /// converted: the text "1" is not taken as the number of an enum value, and an incomplete data
    /// entry also ends as Unknown.
    /// </summary>
    [Theory]
    [InlineData("""{"error":{"code":"QID_NOT_FOUND","message":"m"}}""", PallixServiceError.QidNotFound)]
    [InlineData("""{"error":{"code":"NO_SUCH_CODE","message":"m"}}""", PallixServiceError.Unknown)]
    [InlineData("""{"error":{"code":"1","message":"m"}}""", PallixServiceError.Unknown)]
    [InlineData("""{"data":[{"variant":"v"}]}""", PallixServiceError.Unknown)]
    public void AnErrorCodeInTheResponseIsConverted(string response, PallixServiceError error)
    {
        var task = _pallix.Assignments(["seeds"], attributes: null);
        Respond(200, response);
        Assert.Equal(error, task.Result.ErrorValue);
    }

    /// <summary>
    /// Each name begins with the one before it, so the header must be matched as a whole and not by
    /// its start.
    /// </summary>
    [Theory]
    [InlineData("INVALID_PAYLOAD", PallixServiceError.InvalidPayload)]
    [InlineData("INVALID_PAYLOAD_ASSIGN", PallixServiceError.InvalidPayloadAssign)]
    [InlineData("INVALID_PAYLOAD_ASSIGN_MULTI", PallixServiceError.InvalidPayloadAssignMulti)]
    public void AnErrorCodeInAHeaderIsConverted(string category, PallixServiceError error)
    {
        var task = _pallix.Assignments(["seeds"], attributes: null);
        // Must be set before Respond processes the answer. The body is empty, which leaves the
        // header as the only source of the error.
        LastAttempt.ResponseHeaders["ERROR-CATEGORY"] = category;
        Respond(400, "", "HTTP/1.1 400");
        Assert.Equal(error, task.Result.ErrorValue);
    }

    [Fact]
    public void EveryRequestEndsAfterAMalformedResponse()
    {
        // Functions rather than tasks, so that each malformed response meets a newly sent request.
        Func<Task>[] requests =
        [
            () => _pallix.Assignments(["seeds"], attributes: null),
            () => _pallix.LogEvents([new PallixEvent("seeds", PallixEventType.View, "", attributes: null)]),
            () => Services.SetSessionFromJwt("JWT.x"),
        ];
        foreach (var (status, text) in MalformedResponses.All)
        {
            foreach (var sendRequest in requests)
            {
                var task = sendRequest();
                Respond(status, text);
                // Demands only that the task ended without an exception; its result may well be a
                // failure.
                Assert.True(task.IsCompletedSuccessfully, $"{status} {text}: {task.Exception?.InnerException}");
            }
        }
    }

    /// <summary>A request times out after 10 seconds. The delays before the retries are 2, 4 and 8 seconds.</summary>
    [Theory]
    [InlineData(3, new[] { 0, 12, 26, 44 })]
    [InlineData(0, new[] { 0 })]
    public void ATimedOutRequestIsRetriedWithIncreasingDelays(int maxRetries, int[] expectedRequestTimes)
    {
        // With three retries, the first request times out at 10 and is repeated at 12, which times
        // out at 22. The next follow at 22 + 4 = 26 and 36 + 8 = 44, and the last one ends at 54,
        // well within the 70 seconds.
        var task = _pallix.Assignments(["seeds"], attributes: null, maxRetries: maxRetries);
        var requestTimes = new List<int>();
        for (var second = 0; second < 70; second++)
        {
            // Requests are counted in the middle of each second, so that small deviations do not matter.
            Host.Run(0.5);
            // Adds at most one entry per second, which is enough because requests are at least 12
            // seconds apart. One sent at 12 is noticed at 12.5 and recorded as 12.
            if (Attempts.Count > requestTimes.Count)
            {
                requestTimes.Add(second);
            }

            Host.Run(0.5);
        }

        Assert.Equal(expectedRequestTimes, requestTimes);
        Assert.False(task.Result.IsSuccessful);
    }

    [Fact]
    public void ARequestIsNotRetriedForAnotherPlayer()
    {
        var task = _pallix.Assignments(["seeds"], attributes: null, maxRetries: 1);
        // Ends the first attempt, so the player changes while the retry is still waiting for its
        // delay.
        WaitForTimeout();
        Services.SetSession(CreateSession(player: TestPlayerId + 1));

        // The retry would follow after two seconds.
        Host.Run(3);
        // Three seconds exceed the delay, so a retry would have been sent by now. The task has
        // ended with an error instead of staying open.
        Assert.Single(Attempts);
        Assert.Equal(PallixServiceError.InternalError, task.Result.ErrorValue);
    }

    [Fact]
    public void DisposingTheClientEndsRequestsThatWaitForAPlayer()
    {
        // A separate client is needed because the shared one already has a session, and without a
        // session the request is held back.
        using var clientWithoutSession = new ServiceClient(Client, Settings, new DeviceInfoDefault());
        var task = new PallixService(clientWithoutSession, Settings, new DeviceInfoDefault()).Assignments(["seeds"], attributes: null);
        Assert.False(task.IsCompleted);

        clientWithoutSession.Dispose();
        // The result is read only after a frame has run, which gives the failure a chance to reach
        // the task.
        Host.RunFrames();
        Assert.Equal(PallixServiceError.InternalError, task.Result.ErrorValue);
        Assert.Empty(Attempts);
    }
}
