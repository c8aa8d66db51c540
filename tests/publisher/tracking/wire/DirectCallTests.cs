/*
 * Tests the calls that the track client sends one at a time, each to its own URL, and the requests
 * that fetch a value from the server. Most tests sign in, make a call, check the request and then
 * simulate the response; the others show that a call with missing input or dependencies ends in a
 * failed result and not in an exception. GeneratedCalls and Attempts are checked separately,
 * because a call can be reported as generated without being sent.
 */
using Quenza.Core.JsonUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Wire;

public class DirectCallTests : TrackClientTestBase
{
    /// <summary>The ID of the publisher's network is 18, and that of anonymous accounts is 24.</summary>
    [Theory]
    [InlineData("level", "logLevel", $"\"level\":3,\"clientDeviceTs\":9,{PlayerProperties}")]
    [InlineData("preinstallSendkey", "logPreinstallSendkey", $"\"sendKey\":\"k\",\"clientDeviceTs\":9,{PlayerProperties}")]
    [InlineData("economy", "logEconomy", $"\"amount1\":2,\"currency1\":\"c\",\"clientDeviceTs\":9,{PlayerProperties}")]
    [InlineData(
        "messageSendKey",
        "logMessageSendKey",
        "\"sendKey\":\"k\",\"status\":null,\"clientDeviceTs\":9,\"clientId\":\"3\",\"fromPrimarySn\":24,\"fromPrimaryQid\":5,"
            + "\"overrideSnid\":\"18\"")]
    [InlineData(
        "message",
        "logMessage",
        "\"channel\":\"c\",\"clientDeviceTs\":9,\"fromPlayerId\":\"42\",\"qid\":\"42\",\"clientId\":\"3\",\"overrideSnid\":\"18\","
            + "\"fromPrimarySn\":24,\"fromPrimaryQid\":5")]
    [InlineData(
        "messageClickSendKey",
        "logMessageClickSendKey",
        $"\"sendKey\":\"k\",\"clientDeviceTs\":9,{PlayerProperties},\"targetPrimarySn\":24,\"targetPrimaryQid\":5")]
    [InlineData(
        "messageClick",
        "logMessageClick",
        "\"clientDeviceTs\":9,\"sendKey\":\"k\",\"targetPlayerId\":\"42\",\"overrideSnid\":\"18\",\"qid\":\"42\",\"clientId\":\"3\","
            + "\"targetPrimarySn\":24,\"targetPrimaryQid\":5")]
    public void EachTypeHasItsOwnUrlAndPlayerProperties(string type, string expectedPath, string expectedBody)
    {
        // The expected bodies are attribute arguments, so PlayerProperties must remain a
        // compile-time constant.
        SignIn();
        var loggingTask = LogCall(type);
        Assert.Equal(BaseUrl + "track/" + expectedPath, LastAttempt.Url);
        // The body consists of the call's own properties, the player properties and finally the
        // app load ID. The message types name the player in their own ways, for example as
        // "fromPlayerId" or "targetPlayerId", and so spell out their properties in the test data.
        Assert.Equal($"{{{expectedBody},\"appLoadId\":\"7\"}}", LastRequestBody);
        // The call is reported before the server has responded.
        Assert.Equal([$"{type} 1"], GeneratedCalls);

        Respond(200, "true");
        Assert.True(loggingTask.Result.IsSuccessful);
    }

    [Fact]
    public void OnlyTheLowerCaseResponseTrueIsSuccess()
    {
        SignIn();
        var loggingTask = TrackClient.LogUninstall();
        Respond(200, "TRUE");
        // The error value is the unchanged text of the response, so a caller can see what the
        // server has sent.
        Assert.Equal("TRUE", loggingTask.Result.ErrorValue);
        Assert.Equal("Server returned unrecognized data for track call.", loggingTask.Result.ErrorInfo!.Message);
    }

    [Fact]
    public void CallsWithoutASessionFail()
    {
        // These calls fail at once, so their results can be read without a response. The count is
        // created and reported before the missing session is noticed.
        Assert.Equal("serviceClient.Session must be set", TrackClient.LogCount("bread").Result.ErrorInfo!.Message);
        Assert.Equal("Precondition failed", TrackClient.LogMessage(toQidList: null).Result.ErrorInfo!.Message);

        // The message was never created, because it contains data of the session.
        Assert.Equal(["count 1"], GeneratedCalls);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void InvalidCallsAreNotSent()
    {
        SignIn();
        Assert.Equal("Precondition failed", TrackClient.LogAuth(authFlow: null, sessionId: "s").Result.ErrorInfo!.Message);
        // This check stands before the next calls, so it only covers LogAuth.
        Assert.Empty(GeneratedCalls);
        Assert.Equal("Precondition failed", TrackClient.LogCount("").Result.ErrorInfo!.Message);
        Assert.Equal("Precondition failed when creating RebuildSendKey", TrackClient.RebuildSendKey("").Result.ErrorInfo!.Message);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void AClientWithoutDependenciesRejectsAllCalls()
    {
        // The constructor accepts null for each dependency, and the failure first shows when a
        // call is made.
        TrackClient = new TrackServiceJson(
            serviceClient: null,
            appLoadIdProvider: null,
            trackHooks: null,
            deviceInfo: null,
            standardPropsStrategy: null,
            appTransparencyProvider: null,
            batchedTrackSettings: null);
        // Creating this array would already throw if a call passed its exception on to the caller.
        // Each call has to return a task with a failed result instead.
        Task<Result>[] loggingTasks =
        [
            TrackClient.LogCount("bread"),
            TrackClient.LogAuth("a", sessionId: "s"),
            TrackClient.LogSocialNetworkTransition(Snid.Quenza, new Qid(1)),
        ];
        Assert.All(
            loggingTasks,
            static loggingTask => Assert.Equal("Exception has been thrown in TrackServiceJson.", loggingTask.Result.ErrorInfo!.Message));
    }

    [Theory]
    [InlineData("abc", "abc")]
    [InlineData("False", null)]
    public void TheResponseIsTheSendKeyUnlessItIsFalse(string response, string? expectedKey)
    {
        // This request does not need a player ID.
        SignIn(hasPlayerId: false);
        var request = TrackClient.BuildSendKey("c");
        Assert.Equal("""{"channel":"c","qid":"5","clientId":"3","appLoadId":"7"}""", LastRequestBody);
        Respond(200, response);
        // The answer "False" is no error: the request succeeds, but there is no key. Callers
        // therefore have to check the key as well as the success.
        Assert.True(request.Result.IsSuccessful);
        Assert.Equal(expectedKey, request.Result.SendKey);
    }

    [Fact]
    public void TheServerReportsItsAnalyticsFlow()
    {
        SignIn();
        var request = TrackClient.GetSandboxAndAnalyticsFlow("77");
        Assert.Equal(BaseUrl + "track/getSandboxAndAnalyticsFlow", LastAttempt.Url);
        // The body contains only the app ID, without the player properties and the app load ID
        // that other requests have.
        Assert.Equal("""{"appId":"77"}""", LastRequestBody);

        Respond(200, """{"data":{"analyticsFlow":"draft5","isSandbox":true}}""");
        Assert.Equal("draft5", request.Result.AnalyticsFlow);
        Assert.True(request.Result.IsSandbox);
    }

    [Fact]
    public void TheStrategyDeterminesThePlayerProperties()
    {
        var device = new DeviceInfoDefault();

        // Each generation of accounts has its own network ID ("overrideSnid").
        (StandardPropsStrategyBase Strategy, string ExpectedId, bool NeedsPlayerId)[] cases =
        [
            (new Draft4StandardPropsStrategy(Services, device), "\"overrideSnid\":\"24\",\"qid\":\"5\"", false),
            (new Draft5StandardPropsStrategy(Services, device), "\"overrideSnid\":\"18\",\"playerId\":\"42\"", true),
            (new QisStandardPropsStrategy(Services, device), "\"overrideSnid\":\"47\",\"playerId\":\"42\"", true),
        ];
        // Each strategy passes through three states in this order: no session, a session without a
        // player ID, and a complete one. The session is reset at the start, because the previous
        // round leaves a player signed in.
        foreach (var (strategy, expectedId, needsPlayerId) in cases)
        {
            Services.SetSession(null);
            Assert.Null(WriteProperties(strategy));

            SignIn(hasPlayerId: false);
            // Writing must fail exactly for the strategies that need a player ID. The Draft 4
            // strategy already succeeds here, because the Quenza ID is enough for it.
            Assert.Equal(needsPlayerId, WriteProperties(strategy) == null);

            SignIn();
            Assert.Equal($"{{{expectedId},\"clientId\":\"3\"}}", WriteProperties(strategy));

            // Only the Draft 4 strategy identifies players by their Quenza ID instead of their player ID.
            Assert.Equal(!needsPlayerId, CreateTrackClient(strategy).IsThisDraft4Strategy);
        }
    }

    /// <summary>
    /// Returns the properties that the strategy writes, or null if it fails. In that case, it must not have written anything.
    /// </summary>
    private static string? WriteProperties(StandardPropsStrategyBase strategy)
    {
        var json = new JsonFragment();
        // The strategy writes only properties, so the object around them is opened and closed
        // here. If nothing is written, the text is exactly "{}".
        json.ObjectBegin();
        var isWritten = strategy.Write(json, writeOverrideSnid: false, writeQid: false);
        json.ObjectEnd();
        // The returned flag and the text must agree: success means that there are properties, and
        // failure means that the object has stayed empty.
        Assert.Equal(isWritten, json.ToString() != "{}");
        return isWritten ? json.ToString() : null;
    }

    /// <summary>
    /// The last arm stands for "messageClick", but also catches unknown names. A new type in the
    /// test data needs its own arm, or it is logged as a message click and fails the check of the
    /// URL.
    /// </summary>
    private Task<Result> LogCall(string type) => type switch
    {
        "level" => TrackClient.LogLevel(3),
        "preinstallSendkey" => TrackClient.LogPreinstallSendkey("k"),
        "economy" => TrackClient.LogEconomy(2, "c"),
        "messageSendKey" => TrackClient.LogMessageSendKey("k"),
        "message" => TrackClient.LogMessage(toQidList: null, "c"),
        "messageClickSendKey" => TrackClient.LogMessageClickSendKey("k"),
        _ => TrackClient.LogMessageClick("k"),
    };
}
