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
    public void NoEventsAreDisabledUntilTheServerHasResponded()
    {
        SignIn();
        RefuseRequests();
        Assert.Empty(LoadConfig().DisabledAutoCollectionDm2Set);
    }

    [Fact]
    public void TheLastKnownSettingsApplyWhileTheServerFails()
    {
        SignIn();
        SetExperiment(
            disabledEvents: """[\"count.client_make\", \"Visit\"]""",
            disabledCounters: """[\" Level Up \",,\"x\"]""",
            disableVisit: "TRUE",
            disableInstall: "1");
        AssertSettingsAreApplied();

        RefuseRequests();
        AssertSettingsAreApplied();

        void AssertSettingsAreApplied()
        {
            var config = LoadConfig();

            // Names are trimmed and in lower case, and the empty element is ignored.
            Assert.Equal(["count.client_make", "visit"], config.DisabledAutoCollectionDm2Set.Order());
            Assert.Equal(["level up", "x"], config.DisabledCountCounterDm1Set.Order());
            Assert.True(config.DisableVisit);

            // "1" does not mean true, and the setting for sessions is missing.
            Assert.False(config.DisableInstall);
            Assert.False(config.DisableSession);
        }
    }

    [Fact]
    public void EventsEnabledAgainByTheServerStayEnabledWhileItFails()
    {
        SignIn();
        SetExperiment(disabledEvents: "[]", disabledCounters: """[\"x\"]""", disableVisit: "false", disableInstall: "false");
        Assert.Single(LoadConfig().DisabledCountCounterDm1Set);

        SetExperiment(disabledEvents: "[]", disabledCounters: "[]", disableVisit: "false", disableInstall: "false");
        Assert.Empty(LoadConfig().DisabledCountCounterDm1Set);

        RefuseRequests();
        Assert.Empty(LoadConfig().DisabledCountCounterDm1Set);
    }

    /// <summary>Loads the configuration as the game does after a restart.</summary>
    private AutoCollectedEventsConfig LoadConfig()
    {
        var provider = new AutoCollectedEventsRemoteConfigProvider(
            new PallixService(Services, Services.Settings, new DeviceInfoDefault()),
            _preferences,
            new DeviceInfoDefault(),
            "1.0",
            PallixEnvironment.Production);
        return Await(provider.GetConfigAsync())!;
    }

    private void RefuseRequests() => Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/optimize" });

    /// <summary>Sets the variables of the experiment on the server. They are strings, and some of them contain a JSON list.</summary>
    private void SetExperiment(string disabledEvents, string disabledCounters, string disableVisit, string disableInstall) =>
        Backend.Records<JsonNode>("experiments").Set(Experiment, JsonNode.Parse($$$"""
            {"variants":[{"name":"some","variables":{"disabled_auto_collection_dm2":"{{{disabledEvents}}}",
            "disabled_count_counter_dm1":"{{{disabledCounters}}}","disable_visit":"{{{disableVisit}}}",
            "disable_install":"{{{disableInstall}}}"}}]}
            """)!);
}
