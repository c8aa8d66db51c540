using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Declares the test slots of each network.</summary>
public static class AdTestContextInitializer
{
    private const string Gam = AdsConsts.AdSlotGroup.GAM;

    public static void Initialize(Settings context) => AdsContext.Builder.Create(context).AppendTestAdSlot(new OrderedDictionary<AdType, AdSlotDefinition[]>
    {
        [AdType.BannerAd] = Slots(
            "BAN_GAM_", Gam, "MediationTest", "ADX", "FACEBOOK", "NEXOADS", "INMOBI", "VUNGLE", "FYBER", "VERIZON", "CHARTBOOST", "A9"),
        [AdType.InterstitialAd] = Slots(
            "I12_GAM_", Gam, "MediationTest", "ADX", "FACEBOOK", "NEXOADS", "INMOBI", "VUNGLE", "FYBER", "Applovin_AB", "IRONSOURCE", "VERIZON", "CHARTBOOST", "A9"),
        [AdType.RewardedAd] = Slots(
            "RWD_GAM_", Gam, "MediationTest", "ADX", "FACEBOOK", "NEXOADS", "VUNGLE", "FYBER", "Applovin_AB", "IRONSOURCE", "CHARTBOOST"),
        [AdType.PrestitialAd] = Slots("PRE_", AdsConsts.AdSlotGroup.Quenza, "IMAGE", "DIRECT_IMAGE", "RICH_URL", "SOCIAL"),
        [AdType.CustomContent] = Slots("CC_", AdsConsts.AdSlotGroup.Quenza, "DEMO", "MAX_LINEITEM_TEST", "PALLIX_VAR_TEST"),
    });

    private static AdSlotDefinition[] Slots(string kind, string group, params string[] names) =>
        Array.ConvertAll(names, name => new AdSlotDefinition($"MOB_KTR_{kind}{name}", group, 1));
}
