/*
 * Runs the experiment client against the test backend, where the constructor stores two
 * experiments before each test. Players sign in inside the tests and not in the constructor,
 * because one test needs a request that is made while there is no session. Assignments come before
 * logged events, since an event has to present the payload that its assignment returned.
 */
using System.Text.Json.Nodes;
using Backend;
using Quenza.Core.Platform;
using Quenza.Qdk.Services.Pallix;
using Xunit;

namespace Publisher.Tests.Services;

/// <summary>Tests how players receive the variants of experiments, using the complete backend.</summary>
public class ExperimentTests : BackendTestBase
{
    private readonly PallixService _pallix;

    public ExperimentTests()
    {
        _pallix = new PallixService(Services, Services.Settings, new DeviceInfoDefault());
        AddExperiment("seeds", """{"variants":[{"name":"cheap","variables":{"price":5},"weight":1}]}""");
        AddExperiment("without players", """{"variants":[{"name":"cheap","variables":{},"weight":0}]}""");
    }

    [Fact]
    public void APlayerReceivesVariantsAfterSigningIn()
    {
        // An empty name is ignored.
        var task = _pallix.Assignments(["seeds", "", "without players", "unknown"], attributes: null);
        // Without a session the request waits instead of failing, and SignIn below lets it finish.
        Assert.False(task.IsCompleted);

        SignIn();
        var assignments = Await(task).Assignments!;
        // Names that fail keep an entry with their error, so three of the four requested names
        // remain, in the order of the request.
        Assert.Equal(["seeds", "without players", "unknown"], assignments.Keys);
        Assert.Equal("cheap", assignments["seeds"].Variant);
        Assert.Equal("5", assignments["seeds"].Variables!["price"]);
        // The single variant of this experiment has weight 0, so there is none to choose for the
        // player.
        Assert.Equal(AssignmentError.VariantNotFound, assignments["without players"].ErrorValue);
        Assert.Equal(AssignmentError.ExperimentDoesNotExist, assignments["unknown"].ErrorValue);
    }

    /// <summary>The payload of an assignment proves that the player takes part in the experiment.</summary>
    [Fact]
    public void EventsAreLoggedOnlyForTheExperimentOfTheirPayload()
    {
        SignIn();
        var assignments = Await(_pallix.Assignments(["seeds"], attributes: null)).Assignments!;
        var payload = assignments["seeds"].Payload;

        // An event that is null is ignored.
        PallixEvent?[] events =
        [
            new PallixEvent("seeds", PallixEventType.View, payload),
            null,
            new PallixEvent("without players", PallixEventType.Result, payload),
        ];
        var results = Await(_pallix.LogEvents(events)).LoggedEvents!;
        Assert.True(results["seeds"].IsSuccessful);
        Assert.Equal(LogEventError.InvalidEventPayloadExperiment, results["without players"].ErrorValue);
    }

    [Fact]
    public void AConfigurationIsFetchedAgainOnlyAfterAFailure()
    {
        SignIn();
        // The fault strikes once and maxRetries is 0, so the first call returns null instead of
        // hiding the failure behind a retry.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize", Times = 1 });
        var provider = new PallixRemoteConfigProvider(_pallix, "seeds", attributes: null, PallixEnvironment.Production, maxRetries: 0);
        Assert.Null(Await(provider.GetConfigAsync()));

        var configTask = provider.GetConfigAsync();
        Assert.Same(configTask, provider.GetConfigAsync());
        Assert.Equal("5", Await(configTask)!["price"]);
        // After a success the finished task itself is returned again, whereas the failed one above
        // was replaced.
        Assert.Same(configTask, provider.GetConfigAsync());
    }

    private void AddExperiment(string name, string experiment) =>
        Backend.Records<JsonNode>("experiments").Set(name, JsonNode.Parse(experiment)!);
}
