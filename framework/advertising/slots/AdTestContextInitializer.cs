/*
 * Registers a fixed set of test slots in the advertising settings by passing a dictionary of ad
 * types and slots to AdsContext.Builder. The builder skips names that are already stored, so a
 * second call on the same context adds nothing.
 */
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Declares the test slots of each ad network.</summary>
public static class AdTestContextInitializer
{
    private const string Gam = AdsConsts.AdSlotGroup.GAM;

    public static void Initialize(Settings context) => AdsContext.Builder.Create(context).AppendTestAdSlot(new OrderedDictionary<AdType, AdSlotDefinition[]>
    {
        [AdType.BannerAd] = CreateSlots(
            "BAN_GAM_", Gam, "MediationTest", "ADX", "FACEBOOK", "NEXOADS", "INMOBI", "VUNGLE", "FYBER", "VERIZON", "CHARTBOOST", "A9"),
        [AdType.InterstitialAd] = CreateSlots(
            "I12_GAM_", Gam, "MediationTest", "ADX", "FACEBOOK", "NEXOADS", "INMOBI", "VUNGLE", "FYBER", "Applovin_AB", "IRONSOURCE", "VERIZON", "CHARTBOOST", "A9"),
        [AdType.RewardedAd] = CreateSlots(
            "RWD_GAM_", Gam, "MediationTest", "ADX", "FACEBOOK", "NEXOADS", "VUNGLE", "FYBER", "Applovin_AB", "IRONSOURCE", "CHARTBOOST"),
        [AdType.PrestitialAd] = CreateSlots("PRE_", AdsConsts.AdSlotGroup.Quenza, "IMAGE", "DIRECT_IMAGE", "RICH_URL", "SOCIAL"),
        [AdType.CustomContent] = CreateSlots("CC_", AdsConsts.AdSlotGroup.Quenza, "DEMO", "MAX_LINEITEM_TEST", "PALLIX_VAR_TEST"),
    });

    /// <summary>
    /// Joins the parts into the full slot name: "BAN_GAM_" and "ADX" give "MOB_KTR_BAN_GAM_ADX".
    /// The prefix has to differ between ad types, because the builder would drop a repeated name
    /// even under another type. Every slot gets weight 1, so weighted picking treats them equally.
    /// </summary>
    private static AdSlotDefinition[] CreateSlots(string namePrefix, string group, params string[] names) =>
        Array.ConvertAll(names, name => new AdSlotDefinition($"MOB_KTR_{namePrefix}{name}", group, Weight: 1));
}
