using System.Text.Json.Nodes;
using Backend;
using Publisher.Tests.Services;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Pallix;
using Xunit;

namespace Publisher.Tests.Tracking;

/// <summary>Tests the experiment through which the publisher disables automatically collected events.</summary>
public class DisabledEventsTests : BackendTestBase
{
    private const string Experiment = "all_games_qdk_analytics_auto_collected_events";

    private readonly InMemoryPreferences _preferences = new();

    [Fact]
    public void TheLastKnownSettingsApplyWhileTheServerFails()
    {
        SignIn();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize" });
        Assert.Empty(Await(CreateProvider().GetConfigAsync())!.DisabledAutoCollectionDm2Set);

        Backend.Faults.Clear();
        SetExperiment("[\\\"count.client_make\\\", \\\"Visit\\\"]", "[\\\" Level Up \\\",,\\\"x\\\"]", "TRUE", "1");
        AssertConfig(Await(CreateProvider().GetConfigAsync())!);

        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize" });
        AssertConfig(Await(CreateProvider().GetConfigAsync())!);

        Backend.Faults.Clear();
        SetExperiment("[]", "[]", "false", "false");
        Assert.Empty(Await(CreateProvider().GetConfigAsync())!.DisabledCountCounterDm1Set);
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize" });
        Assert.Empty(Await(CreateProvider().GetConfigAsync())!.DisabledCountCounterDm1Set);
    }

    private static void AssertConfig(AutoCollectedEventsConfig config)
    {
        Assert.Equal(["count.client_make", "visit"], config.DisabledAutoCollectionDm2Set.Order());
        Assert.Equal(["level up", "x"], config.DisabledCountCounterDm1Set.Order());
        Assert.True(config.DisableVisit);
        Assert.False(config.DisableInstall);
        Assert.False(config.DisableSession);
    }

    private AutoCollectedEventsRemoteConfigProvider CreateProvider() => new(
        new PallixService(Services, Services.Settings, new DeviceInfoDefault()),
        _preferences,
        new DeviceInfoDefault(),
        "1.0",
        PallixEnvironment.Production);

    private void SetExperiment(string events, string counters, string visit, string install) =>
        Backend.Records<JsonNode>("experiments").Set(Experiment, JsonNode.Parse($$$"""
            {"variants":[{"name":"some","variables":{"disabled_auto_collection_dm2":"{{{events}}}",
            "disabled_count_counter_dm1":"{{{counters}}}","disable_visit":"{{{visit}}}","disable_install":"{{{install}}}"}}]}
            """)!);
}
