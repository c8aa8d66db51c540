/*
 * Supplies the pack's offer, product and cards, and leaves the countdown, the purchase and closing
 * to PackMenu.
 */
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers the starter pack: gold, better seeds and a game without advertisements.</summary>
public sealed class StarterPackMenu()
    : PackMenu(MenuType.StarterPack, OfferProvider.OFFER_STARTER_PACK, StoreConfig.StarterPack, "Starter Pack", "starter_pack")
{
    /// <summary>
    /// Two cards pass the ID of a separate product, so each can be marked as owned while the pack
    /// is still on offer.
    /// </summary>
    internal static SceneObject Build() => new StarterPackMenu().BuildSheet(
        "ui/pack-starter",
        BuildItem("ui/coins", "2500 gold"),
        BuildItem("ui/iap_doubleseed", "Permanent\ndouble seeds", StoreConfig.PermanentSeedBoost),
        BuildItem("ui/no-ads", "No ads unless\nyou want one", StoreConfig.RemoveAds));
}
