/*
 * Checks how the next ad slot is picked and how a game's ad settings are stored and read back. The
 * first test uses a slot repository directly. The others write settings with a builder and read
 * them with a fetcher; the two are connected only by the shared context, so both must receive the
 * same one.
 */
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

    /// <summary>
    /// The game requests a slot four times. Each group of slots has its own next slot. Only the slot "mill" has a weight, so a weighted
    /// choice always returns this slot.
    /// </summary>
    [Theory]
    [InlineData(AdSlotPickBehavior.Ordered, null, "barn pond mill barn")]
    [InlineData(AdSlotPickBehavior.Ordered, "wet", "pond mill pond mill")]
    [InlineData(AdSlotPickBehavior.Ordered, "Default", "barn barn barn barn")]
    [InlineData(AdSlotPickBehavior.Ordered, "dry", "")]
    [InlineData(AdSlotPickBehavior.AlwaysFirst, null, "barn barn barn barn")]
    [InlineData(AdSlotPickBehavior.AlwaysFirst, "wet", "pond pond pond pond")]
    [InlineData(AdSlotPickBehavior.Weighted, null, "mill mill mill mill")]
    public void TheNextSlotDependsOnTheBehaviorAndTheGroup(AdSlotPickBehavior behavior, string? group, string expectedSlots)
    {
        // A slot without a group belongs to the group "Default".
        var slots = new AdSlotRepository(new Dictionary<AdType, AdSlotDefinition[]>
        {
            [AdType.RewardedAd] = [new("barn", Group: null, Weight: 0), new("pond", "wet", Weight: 0), new("mill", "wet", Weight: 5)],
        });

        var pickedSlots = new List<string>();
        for (var i = 0; i < 4; i++)
        {
            // Next moves to another slot and returns false if the group has none, as for "dry",
            // which leaves the list empty. "Ordered" starts again after the last slot: without a
            // group, the fourth pick is "barn" again, while "wet" alternates between "pond" and
            // "mill".
            if (slots.Next(AdType.RewardedAd, behavior, group))
            {
                // Next has just returned true, so there is a current slot.
                pickedSlots.Add(slots.GetCurrent(AdType.RewardedAd)!);
            }
        }

        Assert.Equal(expectedSlots, string.Join(' ', pickedSlots));
    }

    [Fact]
    public void TheFirstValueOfEachSettingIsKept()
    {
        AdsContext.Builder.Create(_settings)
            .SetQADEAppId("7")
            .SetQADEAppId("8")
            .AppendAdSlot("barn", AdType.RewardedAd)
            .AppendAdSlot("barn", AdType.BannerAd)
            .AppendAdSlot("pond", AdType.BannerAd);

        var settings = AdsContext.Fetcher.Create(_settings);
        Assert.Equal("7", settings.GetQADEAppId());
        // Joins the slots of all ad types into one list of texts such as "BannerAd pond".
        var slots = settings.GetAdSlots().SelectMany(
            static slotsOfType => slotsOfType.Value, static (slotsOfType, slot) => $"{slotsOfType.Key} {slot.AdSlot}");
        // The slot "barn" keeps its first type even though the second call names another one, so a
        // slot name belongs to a single ad type.
        Assert.Equal(["RewardedAd barn", "BannerAd pond"], slots);
    }

    [Fact]
    public void SettingsWithoutAValueAreNullOrFalse()
    {
        // Sets one value, so that the fetcher has settings to read while the others are missing.
        AdsContext.Builder.Create(_settings).SetConfigDefaultBannerPosition(BannerPosition.BottomCenter);

        var settings = AdsContext.Fetcher.Create(_settings);
        Assert.Equal(BannerPosition.BottomCenter, settings.GetConfigDefaultBannerPosition());
        Assert.Null(settings.GetConfigDefaultMediator());
        Assert.False(settings.GetConfigEagerReloadExpiredAd());
        Assert.Null(settings.GetTestAdSlots());
    }

    [Fact]
    public void MissingSlotsAreReported()
    {
        AdsContext.Builder.Create(_settings).SetQADEAppId("7");
        // The fetcher is created before Assert.Throws runs, so the exception must come from
        // GetAdSlots and not from creating the fetcher.
        Assert.Contains(
            "adSlots is required", Assert.Throws<InvalidOperationException>(AdsContext.Fetcher.Create(_settings).GetAdSlots).Message);
    }
}
