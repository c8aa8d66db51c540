/*
 * Writes the advertising settings into a context, under the keys from which AdsContext.Fetcher
 * reads them. Create starts a chain, and each setter or append method returns the same builder.
 * Values go into the context at once, so there is no final build step. Single settings pass
 * through SetValue, where the first value wins, while slots are collected in one list per key that
 * grows with each append.
 */
using Vrelworks.Framework.Logging;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

public static partial class AdsContext
{
    /// <summary>A fluent builder for the advertising settings. Does not overwrite settings that already have a value.</summary>
    public sealed class Builder
    {
        private readonly Settings _context;
        private readonly Logger _logger = Logger.Factory.Create(typeof(AdsContext));

        private Builder(Settings context) => _context = context;

        public static Builder Create(Settings context) => new(context);

        /// <summary>
        /// False counts as a value too: after a call with false, a later call with true is only
        /// logged.
        /// </summary>
        public Builder SetConfigEagerReloadExpiredAd(bool value) => SetValue(AdsConsts.Context.KeyConfigEagerReloadExpiredAd, value);

        public Builder SetConfigContinueLoadingInterstitial(bool value) =>
            SetValue(AdsConsts.Context.KeyConfigContinueLoadingInterstitial, value);

        public Builder SetConfigDefaultBannerPosition(BannerPosition position) =>
            SetValue(AdsConsts.Context.KeyConfigDefaultBannerPosition, position);

        public Builder SetConfigDefaultMediator(AdsConsts.Mediator value) => SetValue(AdsConsts.Context.KeyConfigDefaultMediator, value);

        public Builder SetConfigAutomatedInAppPurchaseTrackingEnabled(bool value) =>
            SetValue(AdsConsts.Context.KeyConfigAutomatedInAppPurchaseTrackingEnabled, value);

        public Builder SetQADEAppId(string appId) => SetValue(AdsConsts.Context.KeyQADEAppId, appId);

        public Builder SetAdSlotPickBehavior(AdSlotPickBehavior behavior) => SetValue(AdsConsts.Context.KeyAdSlotPickBehavior, behavior);

        public Builder SetAdmob(string appId) => SetValue(AdsConsts.Context.KeyAdmobAppIdentifier, appId);

        public Builder SetAppLovin(string sdkKey) => SetValue(AdsConsts.Context.KeyApplovinSdkKey, sdkKey);

        public Builder SetVungle(string appId) => SetValue(AdsConsts.Context.KeyVungleAppID, appId);

        /// <summary>Adds an ad slot. Does nothing if a slot with the same name exists, even for another kind of ad.</summary>
        public Builder AppendAdSlot(AdSlotDefinition adSlot, AdType adType) => AddSlot(AdsConsts.Context.KeyAdSlots, adSlot, adType);

        /// <inheritdoc cref="AppendAdSlot(AdSlotDefinition, AdType)"/>
        public Builder AppendTestAdSlot(AdSlotDefinition adSlot, AdType adType) => AddSlot(AdsConsts.Context.KeyTestAdSlots, adSlot, adType);

        public Builder AppendAdSlot(IDictionary<AdType, AdSlotDefinition[]> adSlots) => AddSlots(AdsConsts.Context.KeyAdSlots, adSlots);

        public Builder AppendTestAdSlot(IDictionary<AdType, AdSlotDefinition[]> adSlots) => AddSlots(AdsConsts.Context.KeyTestAdSlots, adSlots);

        private Builder AddSlots(string key, IDictionary<AdType, AdSlotDefinition[]> adSlots)
        {
            // Slots are added in the order of the dictionary and its arrays. If a name occurs
            // twice, the first slot and its type are kept.
            foreach (var (type, slots) in adSlots)
            {
                foreach (var slot in slots)
                {
                    AddSlot(key, slot, type);
                }
            }

            return this;
        }

        private Builder AddSlot(string key, AdSlotDefinition definition, AdType adType)
        {
            // The first slot for a key creates the list. It is handed to the context before
            // anything is added, so the code relies on the context keeping this same list object;
            // later calls fetch it and append to it directly.
            if (_context.GetData(AdsConsts.Context.Name, key) is not List<AdSlotStore> storedSlots)
            {
                storedSlots = [];
                SetValue(key, storedSlots);
            }

            // Compares names only, so a repeated name with a new group, weight or ad type does not
            // update the stored slot. The check covers just the list under this key, so regular
            // and test slots are compared separately.
            var isAlreadyStored = storedSlots.Exists(slot => slot.AdSlotDefinition.AdSlot == definition.AdSlot);
            if (!isAlreadyStored)
            {
                storedSlots.Add(new AdSlotStore(definition, adType));
            }

            return this;
        }

        /// <summary>
        /// The value is stored as an object, and Fetcher casts it back to the type it expects. A
        /// setter and its getter must therefore agree on the type, or the read fails with an
        /// InvalidCastException.
        /// </summary>
        private Builder SetValue(string key, object value)
        {
            // Makes sure the advertising section exists before it is queried and written.
            _context.CreateContext(AdsConsts.Context.Name);
            if (_context.ContainsData(AdsConsts.Context.Name, key))
            {
                _logger.Debug("Context has already data for key: {0}. Cannot be overwritten.", key);
            }

            // Keeps the existing value, if there is one.
            _context.PutData(AdsConsts.Context.Name, key, value, updateIfExists: false);
            return this;
        }
    }
}
