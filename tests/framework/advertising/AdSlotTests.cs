using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Advertising;
using Xunit;

namespace Framework.Tests.Advertising;

/// <summary>Tests the ad slots that a game declares and the order in which they are used.</summary>
public sealed class AdSlotTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Context _settings = Context.GetInstance();

    public void Dispose() => _host.Dispose();

    /// <summary>Each group of slots has its own position in the order.</summary>
    [Theory]
    [InlineData(AdSlotPickBehavior.Ordered, null, "barn pond mill barn")]
    [InlineData(AdSlotPickBehavior.Ordered, "wet", "pond mill pond mill")]
    [InlineData(AdSlotPickBehavior.Ordered, "Default", "barn barn barn barn")]
    [InlineData(AdSlotPickBehavior.Ordered, "dry", "")]
    [InlineData(AdSlotPickBehavior.AlwaysFirst, null, "barn barn barn barn")]
    [InlineData(AdSlotPickBehavior.AlwaysFirst, "wet", "pond pond pond pond")]
    [InlineData(AdSlotPickBehavior.Weighted, null, "mill mill mill mill")]
    public void TheNextSlotFollowsTheConfiguredOrder(AdSlotPickBehavior behavior, string? group, string expected)
    {
        var slots = new AdSlotRepository(new Dictionary<AdType, AdSlotDefinition[]>
        {
            [AdType.RewardedAd] = [("barn", 0f), new("pond", "wet", 0), new("mill", "wet", 5)],
        });
        var picked = Enumerable.Range(0, 4)
            .Where(_ => slots.Next(AdType.RewardedAd, behavior, group))
            .Select(_ => slots.GetCurrent(AdType.RewardedAd))
            .ToList();
        Assert.Equal(expected, string.Join(' ', picked));
    }

    [Fact]
    public void TheFirstValueOfEachSettingIsKept()
    {
        AdsContext.Builder.Create(_settings)
            .SetQADEAppId("7")
            .SetQADEAppId("8")
            .SetConfigDefaultBannerPosition(BannerPosition.BottomCenter)
            .AppendAdSlot("barn", AdType.RewardedAd)
            .AppendAdSlot("barn", AdType.BannerAd)
            .AppendAdSlot("pond", AdType.BannerAd);
        var read = AdsContext.Fetcher.Create(_settings);
        Assert.Equal("7", read.GetQADEAppId());
        Assert.Equal(BannerPosition.BottomCenter, read.GetConfigDefaultBannerPosition());
        Assert.Null(read.GetConfigDefaultMediator());
        Assert.False(read.GetConfigEagerReloadExpiredAd());
        Assert.Equal(
            ["RewardedAd barn", "BannerAd pond"],
            read.GetAdSlots().SelectMany(static kind => kind.Value, static (kind, slot) => $"{kind.Key} {slot.AdSlot}"));
        Assert.Null(read.GetTestAdSlots());
    }

    [Fact]
    public void MissingSlotsAreReported()
    {
        AdsContext.Builder.Create(_settings).SetQADEAppId("7");
        Assert.Contains(
            "adSlots is required", Assert.Throws<InvalidOperationException>(AdsContext.Fetcher.Create(_settings).GetAdSlots).Message);
    }
}
