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
        AddExperiment("nobody", """{"variants":[{"name":"cheap","variables":{},"weight":0}]}""");
    }

    [Fact]
    public void APlayerReceivesVariantsAndLogsEvents()
    {
        var waiting = _pallix.Assignments(["seeds", "", "nobody", "unheard"], attributes: null);
        Assert.False(waiting.IsCompleted);

        SignIn();
        var assignments = Await(waiting).Assignments!;

        Assert.Equal(["seeds", "nobody", "unheard"], assignments.Keys);
        Assert.Equal("cheap", assignments["seeds"].Variant);
        Assert.Equal("5", assignments["seeds"].Variables!["price"]);
        Assert.Equal(AssignmentError.VariantNotFound, assignments["nobody"].ErrorValue);
        Assert.Equal(AssignmentError.ExperimentDoesNotExist, assignments["unheard"].ErrorValue);

        var payload = assignments["seeds"].Payload;
        var logged = Await(_pallix.LogEvents(
            [new PallixEvent("seeds", PallixEventType.View, payload), null, new PallixEvent("nobody", PallixEventType.Result, payload)])).LoggedEvents!;
        Assert.True(logged["seeds"].IsSuccessful);
        Assert.Equal(LogEventError.InvalidEventPayloadExperiment, logged["nobody"].ErrorValue);
    }

    [Fact]
    public void AConfigurationIsFetchedAgainOnlyAfterAFailure()
    {
        SignIn();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize", Times = 1 });
        var provider = new PallixRemoteConfigProvider(_pallix, "seeds", attributes: null, PallixEnvironment.Production, 0);
        Assert.Null(Await(provider.GetConfigAsync()));

        var first = provider.GetConfigAsync();
        var second = provider.GetConfigAsync();
        Assert.Same(first, second);
        Assert.Equal("5", Await(first)!["price"]);
        Assert.Same(first, provider.GetConfigAsync());
    }

    private void AddExperiment(string name, string experiment) =>
        Backend.Records<JsonNode>("experiments").Set(name, JsonNode.Parse(experiment)!);
}
