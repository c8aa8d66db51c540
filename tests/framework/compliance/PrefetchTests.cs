using Framework.Tests.Bridge;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;
using Xunit;

namespace Framework.Tests.Compliance;

public sealed class PrefetchTests : BackendTest
{
    [Fact]
    public void AllExperimentsAreFetchedInOneRequest()
    {
        ContextBuilder.Create().BeginContext("ComplianceService").PutData(
            "CompliancePrefetchAdditionalPallixConfigNames", new[] { "cmp_ad_consent", "", "barn" });
        Backend.Records<object>("experiments").Set(
            "all_vrel_infra_clientops", new { variants = new[] { new { name = "Optimized", variables = new { use_local_pallix_cache_when_offline = "true" } } } });
        var prefetch = LoadService();
        var attributeCounts = new List<int>();
        prefetch.RegisterAttributeCallback(static _ => throw new InvalidOperationException("The barn door is stuck."));
        prefetch.RegisterAttributeCallback(attributes => attributeCounts.Add(attributes.Count));
        WaitFor(() => !prefetch.InProgress);

        Assert.Equal([0], attributeCounts);

        // The tracking service may send its own request at about the same time.
        Assert.InRange(TakeRequestedPaths().Count(static path => path.StartsWith("/optimize", StringComparison.Ordinal)), 1, 2);
        Assert.Equal(
            [
                "all_vrel_infra_clientops", "all_games_ua_compliance", "cmp_ad_consent", "ccpa_all_games", "vppa_dialog_trigger", "regional_age_gate",
                "age_assurance_vrel_gb", "barn",
            ],
            prefetch.Assignments!.Assignments!.Keys);
        Assert.True(prefetch.InfraConfig is { IsOptimized: true, UseLocalPallixCacheWhenOffline: true });
    }

    [Fact]
    public void ThePrefetchCanBeDisabled()
    {
        ContextBuilder.Create().BeginContext("ComplianceService").PutData("CompliancePrefetchPallixConfig", false);
        var prefetch = LoadService();
        Assert.False(prefetch.PrefetchEnabled);
        Assert.False(prefetch.DidQueriedOnce);
        Assert.False(prefetch.InProgress);
    }

    private static IPallixPrefetchService LoadService()
    {
        ServiceUtils.LoadDependency<IQdkService, QdkService>();
        return ServiceUtils.LoadDependency<IPallixPrefetchService, PallixPrefetchService>();
    }
}
