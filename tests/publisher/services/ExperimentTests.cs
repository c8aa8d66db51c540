using System.Text.Json.Nodes;
using Backend;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>Experiments as the backend gives them out.</summary>
public class ExperimentTests : BackendTest
{
    private readonly PallixService _pallix;

    public ExperimentTests()
    {
        _pallix = new PallixService(Services, Services.Settings, new DeviceInfoDefault());
        Offer("seeds", """{"variants":[{"name":"cheap","variables":{"price":5},"weight":1}]}""");
        Offer("nobody", """{"variants":[{"name":"cheap","variables":{},"weight":0}]}""");
    }

    [Fact]
    public void APlayerGetsHisVariantsAndTellsWhatHeDid()
    {
        var waiting = _pallix.Assignments(["seeds", "", "nobody", "unheard"], null);
        Assert.False(waiting.IsCompleted);
        SignIn();
        var assignments = Await(waiting).Assignments!;

        Assert.Equal(["seeds", "nobody", "unheard"], assignments.Keys);
        Assert.Equal(("cheap", "5"), (assignments["seeds"].Variant, assignments["seeds"].Variables!["price"]));
        Assert.Equal(AssignmentError.VariantNotFound, assignments["nobody"].ErrorValue);
        Assert.Equal(AssignmentError.ExperimentDoesNotExist, assignments["unheard"].ErrorValue);

        var payload = assignments["seeds"].Payload;
        var logged = Await(_pallix.LogEvents(
            [new PallixEvent("seeds", PallixEventType.View, payload), null, new PallixEvent("nobody", PallixEventType.Result, payload)])).LoggedEvents!;
        Assert.True(logged["seeds"].IsSuccessful);
        Assert.Equal(LogEventError.InvalidEventPayloadExperiment, logged["nobody"].ErrorValue);
    }

    [Fact]
    public void AConfigurationIsFetchedOnceAndAgainAfterAFailure()
    {
        SignIn();
        World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize", Times = 1 });
        var provider = new PallixRemoteConfigProvider(_pallix, "seeds", null, PallixEnvironment.Production, 0);
        Assert.Null(Await(provider.GetConfigAsync()));

        var (first, second) = (provider.GetConfigAsync(), provider.GetConfigAsync());
        Assert.Same(first, second);
        Assert.Equal("5", Await(first)!["price"]);
        Assert.Same(first, provider.GetConfigAsync());
    }

    private void Offer(string name, string experiment) =>
        World.Records<JsonNode>("experiments").Set(name, JsonNode.Parse(experiment)!);
}

/// <summary>The requests themselves, and what becomes of answers that the backend never gives.</summary>
public class ExperimentRequestTests : ServiceClientTest
{
    private readonly PallixService _pallix;

    public ExperimentRequestTests()
    {
        _pallix = new PallixService(Services, Settings, new DeviceInfoDefault());
        Services.SetSession(CreateSession());
    }

    [Fact]
    public void ARequestNamesOnlyWhatIsKnown()
    {
        _pallix.Assignments(["a"], null);
        Assert.Equal($"{Base}optimize/v3/assignments", Last.Url);
        Assert.Equal(
            """{"appId":"77","clientId":3,"debug":false,"qid":"5","assignments":[{"experiment":"a"}],"environment":"production","includeGamewideExperiments":false,"attributes":null}""",
            SentText);

        _pallix.Assignments(
            ["a"], new Dictionary<string, string> { ["level"] = "3" }, null, PallixEnvironment.Staging, true, "9", Snid.Facebook, "f", "1.2.3.4", false);
        Assert.EndsWith(
            "\"attributes\":{\"level\":\"3\"},\"includeEventPayload\":false,\"snId\":1,\"userId\":\"f\",\"client-ip\":\"1.2.3.4\"}", SentText, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("""{"error":{"code":"QID_NOT_FOUND","message":"m"}}""", PallixServiceError.QidNotFound)]
    [InlineData("""{"error":{"code":"NO_SUCH_CODE","message":"m"}}""", PallixServiceError.Unknown)]
    [InlineData("""{"error":{"code":"1","message":"m"}}""", PallixServiceError.Unknown)]
    [InlineData("""{"data":[{"variant":"v"}]}""", PallixServiceError.Unknown)]
    public void AnAnswerNamesWhatWentWrong(string answer, PallixServiceError error)
    {
        var asked = _pallix.Assignments(["a"], null);
        Answer(200, answer);
        Assert.Equal(error, asked.Result.ErrorValue);
    }

    [Theory]
    [InlineData("INVALID_PAYLOAD", PallixServiceError.InvalidPayload)]
    [InlineData("INVALID_PAYLOAD_ASSIGN", PallixServiceError.InvalidPayloadAssign)]
    [InlineData("INVALID_PAYLOAD_ASSIGN_MULTI", PallixServiceError.InvalidPayloadAssignMulti)]
    public void AHeaderNamesWhatWentWrong(string category, PallixServiceError error)
    {
        var asked = _pallix.Assignments(["a"], null);
        Last.ResponseHeaders["ERROR-CATEGORY"] = category;
        Answer(400, "", "HTTP/1.1 400");
        Assert.Equal(error, asked.Result.ErrorValue);
    }

    [Fact]
    public void WhateverIsAnsweredAQuestionEnds()
    {
        Func<Task>[] questions =
        [
            () => _pallix.Assignments(["a"], null),
            () => _pallix.LogEvents([new PallixEvent("a", PallixEventType.View, "", null)]),
            () => Services.SetSessionFromJwt("JWT.x"),
        ];
        foreach (var (status, text) in OddAnswers.All)
        {
            foreach (var ask in questions)
            {
                var asked = ask();
                Answer(status, text);
                Assert.True(asked.IsCompletedSuccessfully, $"{status} {text}: {asked.Exception?.InnerException}");
            }
        }
    }

    [Theory]
    [InlineData(3, new[] { 0, 12, 26, 44 })]
    [InlineData(0, new[] { 0 })]
    public void ATimeOutIsTriedAgainAfterLongerAndLongerWaits(int retries, int[] seconds)
    {
        var asked = _pallix.Assignments(["a"], null, maxRetries: retries);
        var sent = new List<int>();
        for (var second = 0; second < 70; second++)
        {
            Host.Run(0.5);
            sent.AddRange(Enumerable.Repeat(second, Attempts.Count - sent.Count));
            Host.Run(0.5);
        }

        Assert.Equal(seconds, sent);
        Assert.False(asked.Result.IsSuccessful);
    }

    [Fact]
    public void NobodyGetsTheVariantsOfAnotherPlayer()
    {
        var asked = _pallix.Assignments(["a"], null, maxRetries: 1);
        TimeOut();
        Services.SetSession(CreateSession(player: 6));
        Host.Run(3);
        Assert.Equal((1, PallixServiceError.InternalError), (Attempts.Count, asked.Result.ErrorValue));
    }

    [Fact]
    public void WhoWaitsForAPlayerIsToldThatNoneWillCome()
    {
        using var nobody = new ServiceClient(Client, Settings, new DeviceInfoDefault());
        var asked = new PallixService(nobody, Settings, new DeviceInfoDefault()).Assignments(["a"], null);
        Assert.False(asked.IsCompleted);
        nobody.Dispose();
        Host.RunFrames();
        Assert.Equal((PallixServiceError.InternalError, 0), (asked.Result.ErrorValue, Attempts.Count));
    }

    private void TimeOut() => Host.Run(10.1);
}
