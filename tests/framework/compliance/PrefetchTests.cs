/*
 * Runs the prefetch service against the test backend. Loading the service starts the fetch, so
 * each test stores its settings and backend records before LoadService, then polls InProgress
 * until the fetch has ended. Results are read from the service's assignments, its infrastructure
 * settings or the attribute callbacks.
 */
using Framework.Tests.Bridge;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests the service that fetches the variants of all experiments about privacy laws in advance.</summary>
public sealed class PrefetchTests : BackendTest
{
    /// <summary>The game can add its own experiments, such as "barn" here. Empty and repeated names are ignored.</summary>
    [Fact]
    public void AllExperimentsAreFetchedInOneRequest()
    {
        // Of these three names only "barn" adds an experiment: "cmp_ad_consent" is already among
        // the seven built-in ones, and the empty name is dropped. Eight keys are expected below.
        ContextBuilder.Create().BeginContext("ComplianceService").PutData(
            "CompliancePrefetchAdditionalPallixConfigNames", new[] { "cmp_ad_consent", "", "barn" });
        var prefetchService = LoadService();
        WaitFor(() => !prefetchService.InProgress);

        // The tracking service may send its own request at about the same time.
        var requestCount = TakeRequestedPaths().Count(static path => path.StartsWith("/optimize", StringComparison.Ordinal));
        // One request for each of the eight experiments would exceed the upper bound, so the range
        // still proves that they are fetched together.
        Assert.InRange(requestCount, 1, 2);
        Assert.Equal(
            [
                "all_vrel_infra_clientops", "all_games_ua_compliance", "cmp_ad_consent", "ccpa_all_games", "vppa_dialog_trigger",
                "regional_age_gate", "age_assurance_vrel_gb", "barn",
            ],
            prefetchService.Assignments!.Assignments!.Keys);
    }

    [Fact]
    public void EachAttributeCallbackIsCalledEvenIfAnotherOneFails()
    {
        var prefetchService = LoadService();
        // Holds one entry per call, so the expected [0] means exactly one call without attributes.
        // No call would leave the list empty.
        var attributeCounts = new List<int>();
        // Registered ahead of the counting callback, so an exception that ended a loop in
        // registration order would be noticed.
        prefetchService.RegisterAttributeCallback(static _ => throw new InvalidOperationException("The barn door is stuck."));
        prefetchService.RegisterAttributeCallback(attributes => attributeCounts.Add(attributes.Count));
        WaitFor(() => !prefetchService.InProgress);

        // No callback has added an attribute.
        Assert.Equal([0], attributeCounts);
    }

    [Fact]
    public void TheInfrastructureSettingsAreReadFromTheirExperiment()
    {
        var variant = new { name = "Optimized", variables = new { use_local_pallix_cache_when_offline = "true" } };
        Backend.Records<object>("experiments").Set("all_vrel_infra_clientops", new { variants = new[] { variant } });
        var prefetchService = LoadService();
        WaitFor(() => !prefetchService.InProgress);
        // The backend sends the text "true", which must arrive as a boolean. The pattern also
        // fails if InfraConfig is null.
        Assert.True(prefetchService.InfraConfig is { IsOptimized: true, UseLocalPallixCacheWhenOffline: true });
    }

    [Fact]
    public void ThePrefetchCanBeDisabled()
    {
        ContextBuilder.Create().BeginContext("ComplianceService").PutData("CompliancePrefetchPallixConfig", false);
        var prefetchService = LoadService();
        Assert.False(prefetchService.PrefetchEnabled);
        // Checked directly after loading, without waiting, because no fetch should have begun.
        Assert.False(prefetchService.DidQueriedOnce);
        Assert.False(prefetchService.InProgress);
    }

    private static IPallixPrefetchService LoadService()
    {
        // The prefetch service is loaded second, when the service for backend queries is already
        // registered.
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        return ServiceUtils.LoadDependency<IPallixPrefetchService, PallixPrefetchService>();
    }
}
