using Quenza.Core.JsonUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Tracking.Wire;

public class DirectCallTests : TrackClientTestBase
{
    [Fact]
    public void EachTypeHasItsOwnUrlAndPlayerProperties()
    {
        const string Player = "\"overrideSnid\":\"18\",\"playerId\":\"42\",\"clientId\":\"3\"";
        SignIn();
        (Func<Task<Result>> Log, string Path, string Body)[] cases =
        [
            (() => TrackClient.LogLevel(3), "logLevel", $"\"level\":3,\"clientDeviceTs\":9,{Player}"),
            (() => TrackClient.LogPreinstallSendkey("k"), "logPreinstallSendkey", $"\"sendKey\":\"k\",\"clientDeviceTs\":9,{Player}"),
            (() => TrackClient.LogEconomy(2, "c"), "logEconomy", $"\"amount1\":2,\"currency1\":\"c\",\"clientDeviceTs\":9,{Player}"),
            (() => TrackClient.LogMessageSendKey("k"), "logMessageSendKey",
                "\"sendKey\":\"k\",\"status\":null,\"clientDeviceTs\":9,\"clientId\":\"3\",\"fromPrimarySn\":24,\"fromPrimaryQid\":5,\"overrideSnid\":\"18\""),
            (() => TrackClient.LogMessage(toQidList: null, "c"), "logMessage",
                "\"channel\":\"c\",\"clientDeviceTs\":9,\"fromPlayerId\":\"42\",\"qid\":\"42\",\"clientId\":\"3\",\"overrideSnid\":\"18\","
                + "\"fromPrimarySn\":24,\"fromPrimaryQid\":5"),
            (() => TrackClient.LogMessageClickSendKey("k"), "logMessageClickSendKey",
                $"\"sendKey\":\"k\",\"clientDeviceTs\":9,{Player},\"targetPrimarySn\":24,\"targetPrimaryQid\":5"),
            (() => TrackClient.LogMessageClick("k"), "logMessageClick",
                "\"clientDeviceTs\":9,\"sendKey\":\"k\",\"targetPlayerId\":\"42\",\"overrideSnid\":\"18\",\"qid\":\"42\",\"clientId\":\"3\","
                + "\"targetPrimarySn\":24,\"targetPrimaryQid\":5"),
        ];
        foreach (var (log, path, body) in cases)
        {
            var logged = log();
            Assert.Equal((BaseUrl + "track/" + path, $"{{{body},\"appLoadId\":\"7\"}}"), (LastAttempt.Url, LastRequestBody));
            Respond(200, "true");
            Assert.True(logged.Result.IsSuccessful);
        }

        Assert.Equal(
            ["level 1", "preinstallSendkey 1", "economy 1", "messageSendKey 1", "message 1", "messageClickSendKey 1", "messageClick 1"], GeneratedCalls);
    }

    [Fact]
    public void OnlyTheLowerCaseResponseTrueIsSuccess()
    {
        SignIn();
        var logged = TrackClient.LogUninstall();
        Respond(200, "TRUE");
        Assert.Equal(
            ("TRUE", "Server returned unrecognized data for track call."), (logged.Result.ErrorValue, logged.Result.ErrorInfo!.Message));
    }

    [Fact]
    public void InvalidCallsFailWithoutARequest()
    {
        Assert.Equal("serviceClient.Session must be set", TrackClient.LogCount("c").Result.ErrorInfo!.Message);
        Assert.Equal(["count 1"], GeneratedCalls);
        Assert.Equal("Precondition failed", TrackClient.LogMessage(null).Result.ErrorInfo!.Message);
        SignIn();
        Assert.Equal("Precondition failed", TrackClient.LogAuth(authFlow: null, sessionId: "s").Result.ErrorInfo!.Message);
        Assert.Equal(["count 1"], GeneratedCalls);
        Assert.Equal("Precondition failed", TrackClient.LogCount("").Result.ErrorInfo!.Message);
        Assert.Equal("Precondition failed when creating RebuildSendKey", TrackClient.RebuildSendKey("").Result.ErrorInfo!.Message);
        Assert.Empty(Attempts);
    }

    [Fact]
    public void AClientWithoutDependenciesRejectsAllCalls()
    {
        TrackClient = new TrackServiceJson(null, null, null, null, null, null, null);
        Task<Result>[] logged = [TrackClient.LogCount("c"), TrackClient.LogAuth("a", sessionId: "s"), TrackClient.LogSocialNetworkTransition(Snid.Quenza, new Qid(1))];
        Assert.All(logged, static call => Assert.Equal("Exception has been thrown in TrackServiceJson.", call.Result.ErrorInfo!.Message));
    }

    [Theory]
    [InlineData("False", null)]
    [InlineData("abc", "abc")]
    public void TheResponseIsTheSendKey(string response, string? key)
    {
        SignIn(hasPlayerId: false);
        var built = TrackClient.BuildSendKey("c");
        Assert.Equal("""{"channel":"c","qid":"5","clientId":"3","appLoadId":"7"}""", LastRequestBody);
        Respond(200, response);
        Assert.True(built.Result.IsSuccessful);
        Assert.Equal(key, built.Result.SendKey);
    }

    [Fact]
    public void TheServerReportsItsAnalyticsFlow()
    {
        SignIn();
        var request = TrackClient.GetSandboxAndAnalyticsFlow("77");
        Assert.Equal(BaseUrl + "track/getSandboxAndAnalyticsFlow", LastAttempt.Url);
        Assert.Equal("""{"appId":"77"}""", LastRequestBody);
        Respond(200, """{"data":{"analyticsFlow":"draft5","isSandbox":true}}""");
        Assert.Equal("draft5", request.Result.AnalyticsFlow);
        Assert.True(request.Result.IsSandbox);
    }

    [Fact]
    public void TheStrategyDeterminesThePlayerProperties()
    {
        var device = new DeviceInfoDefault();
        (StandardPropsStrategyBase Strategy, string Id, bool NeedsPlayerId)[] cases =
        [
            (new Draft4StandardPropsStrategy(Services, device), "\"overrideSnid\":\"24\",\"qid\":\"5\"", false),
            (new Draft5StandardPropsStrategy(Services, device), "\"overrideSnid\":\"18\",\"playerId\":\"42\"", true),
            (new QisStandardPropsStrategy(Services, device), "\"overrideSnid\":\"47\",\"playerId\":\"42\"", true),
        ];
        foreach (var (strategy, id, needsPlayerId) in cases)
        {
            Services.SetSession(null);
            Assert.Null(WriteProperties(strategy));
            SignIn(hasPlayerId: false);
            Assert.Equal(needsPlayerId, WriteProperties(strategy) == null);
            SignIn();
            Assert.Equal($"{{{id},\"clientId\":\"3\"}}", WriteProperties(strategy));
            Assert.Equal(!needsPlayerId, CreateTrackClient(strategy).IsThisDraft4Strategy);
        }
    }

    /// <summary>
    /// Returns the properties that the strategy writes, or null if it fails. In that case, it must not have written anything.
    /// </summary>
    private static string? WriteProperties(StandardPropsStrategyBase strategy)
    {
        var json = new JsonFragment();
        json.ObjectBegin();
        var isWritten = strategy.Write(json, writeOverrideSnid: false, writeQid: false);
        json.ObjectEnd();
        Assert.Equal(isWritten, json.ToString() != "{}");
        return isWritten ? json.ToString() : null;
    }
}
