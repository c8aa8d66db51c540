/*
 * Offers the seed and harvest boosts in two ways, for a limited duration in return for a video or
 * permanently through the store. ShowRewardedBoostMenu picks a BoostOffer, and ShowOffer writes
 * its texts, sprites and click handlers to uiContext before it presents the menu. The video
 * handlers lead to WatchVideo, which applies the boost from the ad's callback. The purchase
 * handlers lead to Buy, whose callbacks build a Purchase that completes or fails. No offer is
 * stored between these steps, so each handler determines its own.
 */
using System.Numerics;
using MenuSystem;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>
    /// Evaluated anew on each access. While the permanent multiplier equals DoubleHarvest, the
    /// quadruple offer comes next; with any other value it is the double offer. Two calls can
    /// therefore give different offers if the multiplier changes in between.
    /// </summary>
    private static BoostOffer HarvestOffer =>
        PermanentHarvestMultiplier == DoubleHarvest ? BoostOffer.QuadrupleHarvest : BoostOffer.DoubleHarvest;

    /// <summary>Offers boosts in return for watching a video, and plays these videos.</summary>
    public static class Rewarded
    {
        private const float BoostDuration = 300;

        /// <summary>Opens the menu that offers a boost in return for watching a video.</summary>
        /// <param name="type">The kind of boost: "seed" or "harvest". Other values do nothing.</param>
        public static void ShowRewardedBoostMenu(string type)
        {
            switch (type)
            {
                case "seed":
                    // The pattern is also false while GamePool is null, so the menu can then open
                    // without the warning about lost time.
                    ShowOffer(
                        BoostOffer.Seed,
                        RewardedSurfaces.UpgradeAllSeeds,
                        isBoostRunning: GamePool is { hasSeedBoost: true },
                        OnRewardedSeedBoostButtonClicked,
                        IAP.OnPermanentSeedBoostButtonClicked);
                    break;
                case "harvest":
                    ShowOffer(
                        HarvestOffer,
                        RewardedSurfaces.HarvestMultiplier,
                        isBoostRunning: GamePool is { hasHarvestAccelerate: true },
                        OnRewardedHarvestBoostButtonClicked,
                        IAP.OnPermanentHarvestBoostButtonClicked);
                    break;
            }
        }

        /// <summary>
        /// The callback reads GamePool when the video has earned the boost, not at the click, so
        /// the pool must exist at that later moment. The display is updated after the replacement
        /// so that it reflects the new boost.
        /// </summary>
        public static void OnRewardedSeedBoostButtonClicked() => WatchVideo(BoostOffer.Seed, RewardedSurfaces.UpgradeAllSeeds, static () =>
        {
            GamePool!.ReplaceSeedBoost(BoostDuration);
            UpdateSeedBoost();
        });

        /// <summary>
        /// The harvest offer only supplies the names for analytics here. The boost that the video
        /// earns is the same for the double and the quadruple offer.
        /// </summary>
        public static void OnRewardedHarvestBoostButtonClicked() => WatchVideo(HarvestOffer, RewardedSurfaces.HarvestMultiplier, static () =>
        {
            GamePool!.ReplaceHarvestAccelerate(BoostDuration);
            UpdateHarvestAccelerate();
        });

        private static void ShowOffer(
            BoostOffer offer, RewardedSurfaces surface, bool isBoostRunning, Action onWatchClicked, Action onBuyClicked)
        {
            var sprites = UtilVisualFactory.Instance;
            var ui = uiContext;
            ui.SetValue("rewardedboost.rewarded.title", offer.Title);
            ui.SetValue("rewardedboost.rewarded.description", offer.Description);
            // Writing the empty text matters too: it removes the "No video yet" notice that
            // WatchVideo may have left at the same path.
            ui.SetValue("rewardedboost.rewarded.notice", isBoostRunning ? "The remaining time will be lost." : "");
            ui.SetValue("rewardedboost.rewarded.button.text", offer.ButtonText);
            ui.SetValue("rewardedboost.rewarded.from.image", sprites.GetSprite(offer.UnboostedSprite));
            ui.SetValue("rewardedboost.rewarded.to.image", sprites.GetSprite(offer.BoostedSprite));
            ui.SetValue("rewardedboost.rewarded.button.listener", onWatchClicked);
            ShowPermanentOffer(offer.ProductId);
            ui.SetValue("rewardedboost.iap.image", sprites.GetSprite(offer.ProductSprite));
            ui.SetValue("rewardedboost.iap.text", offer.ProductText);
            ui.SetValue("rewardedboost.iap.button.listener", onBuyClicked);
            // The product ID can only be set once PresentMenu has returned the menu. Any other
            // result, including null, skips the assignment.
            if (Main.GetInstance().menuManager.PresentMenu(MenuType.RewardedBoost) is RewardedBoostMenu menu)
            {
                menu.ProductId = offer.ProductId;
            }

            GameServices.GetAdManager().NotifyRewardedAd(
                RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, surface);
        }

        /// <summary>Shows the price of the permanent boost. If the products must be fetched first, the price appears later.</summary>
        private static void ShowPermanentOffer(string productId)
        {
            var store = GameServices.GetStore();
            if (store.didFetchProducts)
            {
                IAP.RewardedBoostMenu_IAPBar(show: true, productId);
            }
            else
            {
                // The result of the fetch becomes the show argument, so a failed fetch hides the
                // permanent offer. The lambda keeps this call's product ID, because the answer may
                // come after the method has returned.
                store.FetchProducts(hasFetched => IAP.RewardedBoostMenu_IAPBar(hasFetched, productId));
            }
        }

        private static void WatchVideo(BoostOffer offer, RewardedSurfaces surface, Action applyBoost)
        {
            var ads = GameServices.GetAdManager();
            // Without a video the menu stays open and no boost is applied. The notice tells the
            // player to retry, and the preparation is meant to make a later click succeed.
            if (!ads.CanShowRewardedVideo())
            {
                uiContext.SetValue("rewardedboost.rewarded.notice", "No video yet. Try again in a moment!");
                ads.PrepareRewardedVideo();
                return;
            }

            ads.NotifyRewardedAd(RewardedAdNotificationType.DidPromptAccept | RewardedAdNotificationType.DidSurfaceClick, surface);
            // Only this callback applies the boost and reports the video event. Closing the menu
            // below is not part of it, so the menu closes whether or not the boost is earned.
            ads.ShowRewardedVideo(
                () =>
                {
                    applyBoost();
                    AnalyticsUtils.SendUIEvent(offer.VideoEventName, offer.MenuName);
                },
                surface);
            AnalyticsUtils.SendUIEvent("close", offer.MenuName);
            GameServices.PlayEffect("uiclose");
            Main.GetInstance().menuManager.Pop();
        }
    }

    /// <summary>Sells the permanent boosts.</summary>
    public static class IAP
    {
        /// <summary>
        /// Shows the permanent boost with its price. Hides it if <paramref name="show"/> is false or the store does not sell it.
        /// </summary>
        public static void RewardedBoostMenu_IAPBar(bool show, string productId)
        {
            var product = show ? GameServices.GetStore().GetProductWithID(productId) : null;
            if (product != null)
            {
                // No UI element is bound to the values of the container, so the menu itself does not move.
                uiContext.SetValue("rewardedboost.popup.container.position", new Vector2(0, 125));
                uiContext.SetValue("rewardedboost.iap.price", FormatPrice(product.Value));
            }
            else
            {
                // This path is not the one above, so the position is not reset.
                uiContext.SetValue("rewardedboost.popup.container", Vector2.Zero);
            }

            // Written after the price, so that the offer does not become active with the price of
            // another product.
            uiContext.SetValue("rewardedboost.iap.active", product != null);
        }

        public static void OnPermanentSeedBoostButtonClicked() =>
            Buy(BoostOffer.Seed, OnPermanentSeedBoostPurchaseSuccess, OnPermanentSeedBoostPurchaseFailure);

        public static void OnPermanentHarvestBoostButtonClicked() =>
            Buy(HarvestOffer, OnPermanentHarvestBoostPurchaseSuccess, OnPermanentHarvestBoostPurchaseFailure);

        /// <summary>Grants the boost, and returns true to confirm that the purchase is complete.</summary>
        public static bool OnPermanentSeedBoostPurchaseSuccess(Product product) => CreatePurchase(BoostOffer.Seed).Complete(product);

        /// <inheritdoc cref="OnPermanentSeedBoostPurchaseSuccess"/>
        public static bool OnPermanentHarvestBoostPurchaseSuccess(Product product)
        {
            // The purchased product decides, not HarvestOffer, which follows the current
            // multiplier. If the multiplier is already DoubleHarvest when the double product is
            // confirmed, HarvestOffer names the quadruple offer, but this check still selects the
            // double one. An ID other than the quadruple product's counts as double.
            var isQuadruple = product.id == BoostOffer.QuadrupleHarvest.ProductId;
            var offer = isQuadruple ? BoostOffer.QuadrupleHarvest : BoostOffer.DoubleHarvest;
            return CreatePurchase(offer).Complete(product);
        }

        public static void OnPermanentSeedBoostPurchaseFailure(StoreError error) => CreatePurchase(BoostOffer.Seed).Fail(error);

        /// <summary>
        /// The error carries no product into this method, so the offer is the one that HarvestOffer
        /// gives at the time of the failure.
        /// </summary>
        public static void OnPermanentHarvestBoostPurchaseFailure(StoreError error) => CreatePurchase(HarvestOffer).Fail(error);

        private static void Buy(BoostOffer offer, Func<Product, bool> onPurchased, Action<StoreError> onFailed)
        {
            AnalyticsUtils.SendUIEvent(offer.PurchaseEventName, offer.MenuName);
            // Shown before the store is called, so that a callback that runs at once is not
            // covered by the waiting display afterwards.
            Purchase.ShowWaiting();
            GameServices.GetStoreManager().Purchase(offer.ProductId, onPurchased, onFailed, Purchase.ShowDeferred);
        }

        private static Purchase CreatePurchase(BoostOffer offer) => new(offer.ProductId, offer.ProductTitle)
        {
            ClosesMenuOnSuccess = true,
            GuideMessage = offer.GuideMessage,
        };
    }
}
