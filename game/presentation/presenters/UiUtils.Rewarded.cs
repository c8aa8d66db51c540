using System.Numerics;
using MenuSystem;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    private static BoostOffer HarvestOffer => PermanentHarvest == Doubled ? BoostOffer.QuadrupleHarvest : BoostOffer.DoubleHarvest;

    /// <summary>Opens the menu that offers a boost, and starts its videos.</summary>
    public static class Rewarded
    {
        private const float BoostSeconds = 300;

        /// <summary>Opens the menu for a boost.</summary>
        /// <param name="type">"seed" or "harvest". Other values do nothing.</param>
        public static void ShowRewardedBoostMenu(string type)
        {
            switch (type)
            {
                case "seed":
                    Show(
                        BoostOffer.Seed,
                        RewardedSurfaces.UpgradeAllSeeds,
                        OnRewardedSeedBoostButtonClicked,
                        IAP.OnPermanentSeedBoostButtonClicked);
                    break;
                case "harvest":
                    Show(
                        HarvestOffer,
                        RewardedSurfaces.HarvestMultiplier,
                        OnRewardedHarvestBoostButtonClicked,
                        IAP.OnPermanentHarvestBoostButtonClicked);
                    break;
            }
        }

        public static void OnRewardedSeedBoostButtonClicked() => Watch(BoostOffer.Seed, RewardedSurfaces.UpgradeAllSeeds, static () =>
        {
            Farm!.ReplaceSeedBoost(BoostSeconds);
            UpdateSeedBoost();
        });

        public static void OnRewardedHarvestBoostButtonClicked() => Watch(HarvestOffer, RewardedSurfaces.HarvestMultiplier, static () =>
        {
            Farm!.ReplaceHarvestAccelerate(BoostSeconds);
            UpdateHarvestAccelerate();
        });

        private static void Show(BoostOffer offer, RewardedSurfaces surface, Action watch, Action buy)
        {
            var pictures = UtilVisualFactory.Instance;
            var ui = uiContext;
            ui.SetValue("rewardedboost.rewarded.title", offer.Title);
            ui.SetValue("rewardedboost.rewarded.description", offer.Description);
            ui.SetValue("rewardedboost.rewarded.notice", "");
            ui.SetValue("rewardedboost.rewarded.button.text", offer.Button);
            ui.SetValue("rewardedboost.rewarded.from.image", pictures.GetSprite(offer.From));
            ui.SetValue("rewardedboost.rewarded.to.image", pictures.GetSprite(offer.To));
            ui.SetValue("rewardedboost.rewarded.button.listener", watch);
            ShowPrice(offer.ProductId);
            ui.SetValue("rewardedboost.iap.image", pictures.GetSprite(offer.ProductPicture));
            ui.SetValue("rewardedboost.iap.text", offer.ProductText);
            ui.SetValue("rewardedboost.iap.button.listener", buy);
            if (Main.GetInstance().menuManager.PresentMenu(MenuType.RewardedBoost) is RewardedBoostMenu menu)
            {
                menu.ProductId = offer.ProductId;
            }

            GameServices.GetAdManager().NotifyRewardedAd(
                RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, surface);
        }

        /// <summary>Shows the price of the permanent boost. If the products must be fetched first, the price appears later.</summary>
        private static void ShowPrice(string productId)
        {
            var store = GameServices.GetStore();
            if (store.didFetchProducts)
            {
                IAP.RewardedBoostMenu_IAPBar(true, productId);
            }
            else
            {
                store.FetchProducts(hasFetched => IAP.RewardedBoostMenu_IAPBar(hasFetched, productId));
            }
        }

        private static void Watch(BoostOffer offer, RewardedSurfaces surface, Action boost)
        {
            var ads = GameServices.GetAdManager();
            if (!ads.CanShowRewardedVideo())
            {
                uiContext.SetValue("rewardedboost.rewarded.notice", "No video yet. Try again in a moment!");
                ads.PrepareRewardedVideo();
                return;
            }

            ads.NotifyRewardedAd(RewardedAdNotificationType.DidPromptAccept | RewardedAdNotificationType.DidSurfaceClick, surface);
            ads.ShowRewardedVideo(
                () =>
                {
                    boost();
                    AnalyticsUtils.SendUIEvent(offer.WatchedReport, offer.Screen);
                },
                surface);
            AnalyticsUtils.SendUIEvent("close", offer.Screen);
            GameServices.PlayEffect("uiclose");
            Main.GetInstance().menuManager.Pop();
        }
    }

    /// <summary>Sells the permanent boosts.</summary>
    public static class IAP
    {
        /// <summary>Shows the offer of the permanent boost with its price, if the store sells it.</summary>
        public static void RewardedBoostMenu_IAPBar(bool show, string productId)
        {
            var product = show ? GameServices.GetStore().GetProductWithID(productId) : null;
            if (product != null)
            {
                uiContext.SetValue("rewardedboost.popup.container.position", new Vector2(0, 125));
                uiContext.SetValue("rewardedboost.iap.price", FormatPrice(product.Value));
            }
            else
            {
                uiContext.SetValue("rewardedboost.popup.container", Vector2.Zero);
            }

            uiContext.SetValue("rewardedboost.iap.active", product != null);
        }

        public static void OnPermanentSeedBoostButtonClicked() =>
            Buy(BoostOffer.Seed, OnPermanentSeedBoostPurchaseSuccess, OnPermanentSeedBoostPurchaseFailure);

        public static void OnPermanentHarvestBoostButtonClicked() =>
            Buy(HarvestOffer, OnPermanentHarvestBoostPurchaseSuccess, OnPermanentHarvestBoostPurchaseFailure);

        /// <summary>Grants the boost. Returns true, because the purchase is complete then.</summary>
        public static bool OnPermanentSeedBoostPurchaseSuccess(Product product) => PurchaseOf(BoostOffer.Seed).Complete(product);

        /// <inheritdoc cref="OnPermanentSeedBoostPurchaseSuccess"/>
        public static bool OnPermanentHarvestBoostPurchaseSuccess(Product product)
        {
            var isQuadruple = product.id == BoostOffer.QuadrupleHarvest.ProductId;
            var offer = isQuadruple ? BoostOffer.QuadrupleHarvest : BoostOffer.DoubleHarvest;
            return PurchaseOf(offer).Complete(product);
        }

        public static void OnPermanentSeedBoostPurchaseFailure(StoreError error) => PurchaseOf(BoostOffer.Seed).Fail(error);

        public static void OnPermanentHarvestBoostPurchaseFailure(StoreError error) => PurchaseOf(HarvestOffer).Fail(error);

        private static void Buy(BoostOffer offer, Func<Product, bool> succeed, Action<StoreError> fail)
        {
            AnalyticsUtils.SendUIEvent(offer.PurchaseReport, offer.Screen);
            Purchase.Wait();
            GameServices.GetStoreManager().Purchase(offer.ProductId, succeed, fail, Purchase.Defer);
        }

        private static Purchase PurchaseOf(BoostOffer offer) => new(offer.ProductId, offer.ProductTitle)
        {
            ClosesMenu = true,
            Thanks = offer.Thanks,
        };
    }
}
