using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

public static partial class AdsContext
{
    /// <summary>Writes the advertising settings with chained calls. Existing values are not overwritten.</summary>
    public sealed class Builder
    {
        private readonly Settings _context;
        private readonly Logger _logger = Logger.Factory.Create(typeof(AdsContext));

        private Builder(Settings context) => _context = context;

        public static Builder Create(Settings context) => new(context);

        public Builder SetConfigEagerReloadExpiredAd(bool value) => Put(AdsConsts.Context.KeyConfigEagerReloadExpiredAd, value);

        public Builder SetConfigContinueLoadingInterstitial(bool value) => Put(AdsConsts.Context.KeyConfigContinueLoadingInterstitial, value);

        public Builder SetConfigDefaultBannerPosition(BannerPosition position) => Put(AdsConsts.Context.KeyConfigDefaultBannerPosition, position);

        public Builder SetConfigDefaultMediator(AdsConsts.Mediator value) => Put(AdsConsts.Context.KeyConfigDefaultMediator, value);

        public Builder SetConfigAutomatedInAppPurchaseTrackingEnabled(bool value) =>
            Put(AdsConsts.Context.KeyConfigAutomatedInAppPurchaseTrackingEnabled, value);

        public Builder SetQADEAppId(string appId) => Put(AdsConsts.Context.KeyQADEAppId, appId);

        public Builder SetAdSlotPickBehavior(AdSlotPickBehavior behavior) => Put(AdsConsts.Context.KeyAdSlotPickBehavior, behavior);

        public Builder SetAdmob(string appId) => Put(AdsConsts.Context.KeyAdmobAppIdentifier, appId);

        public Builder SetAppLovin(string sdkKey) => Put(AdsConsts.Context.KeyApplovinSdkKey, sdkKey);

        public Builder SetVungle(string appId) => Put(AdsConsts.Context.KeyVungleAppID, appId);

        /// <summary>Adds a slot. Does nothing if a slot with the same name exists, even if it is of another kind.</summary>
        public Builder AppendAdSlot(AdSlotDefinition adSlot, AdType adType) => Append(AdsConsts.Context.KeyAdSlots, adSlot, adType);

        /// <inheritdoc cref="AppendAdSlot(AdSlotDefinition, AdType)"/>
        public Builder AppendTestAdSlot(AdSlotDefinition adSlot, AdType adType) => Append(AdsConsts.Context.KeyTestAdSlots, adSlot, adType);

        public Builder AppendAdSlot(IDictionary<AdType, AdSlotDefinition[]> adSlots) => Append(AdsConsts.Context.KeyAdSlots, adSlots);

        public Builder AppendTestAdSlot(IDictionary<AdType, AdSlotDefinition[]> adSlots) => Append(AdsConsts.Context.KeyTestAdSlots, adSlots);

        private Builder Append(string key, IDictionary<AdType, AdSlotDefinition[]> adSlots)
        {
            foreach (var (type, slots) in adSlots)
            {
                foreach (var slot in slots)
                {
                    Append(key, slot, type);
                }
            }

            return this;
        }

        private Builder Append(string key, AdSlotDefinition adSlot, AdType adType)
        {
            if (_context.GetData(AdsConsts.Context.Name, key) is not List<AdSlotStore> stored)
            {
                stored = [];
                Put(key, stored);
            }

            if (!stored.Exists(slot => slot.AdSlotDefinition.AdSlot == adSlot.AdSlot))
            {
                stored.Add(new AdSlotStore(adSlot, adType));
            }

            return this;
        }

        private Builder Put(string key, object value)
        {
            _context.CreateContext(AdsConsts.Context.Name);
            if (_context.ContainsData(AdsConsts.Context.Name, key))
            {
                _logger.Debug("Context has already data for key: {0}. Cannot be overwritten.", key);
            }

            _context.PutData(AdsConsts.Context.Name, key, value);
            return this;
        }
    }
}
