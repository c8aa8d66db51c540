/*
 * Reads back the settings that AdsContext.Builder has stored. Each getter asks Get for one key and
 * casts the stored object to its type, with the type's default standing for a missing value. Slots
 * are stored as a flat list of AdSlotStore records, which ReadSlots groups by ad type into a new
 * dictionary on each call. Regular slots are required, while test slots may be missing.
 */
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>The advertising settings: the app IDs and keys of the ad networks, and the slots for each kind of ad.</summary>
public static partial class AdsContext
{
    /// <summary>An ad slot and its kind, as stored in the settings.</summary>
    public sealed record AdSlotStore(AdSlotDefinition AdSlotDefinition, AdType AdType);

    /// <summary>Reads the advertising settings.</summary>
    public sealed class Fetcher(Settings context)
    {
        public static Fetcher Create(Settings context) => new(context);

        /// <summary>
        /// A setting that was never stored reads as false, the same as one stored as false.
        /// </summary>
        public bool GetConfigEagerReloadExpiredAd() => Get<bool>(AdsConsts.Context.KeyConfigEagerReloadExpiredAd);

        public bool GetConfigContinueLoadingInterstitial() => Get<bool>(AdsConsts.Context.KeyConfigContinueLoadingInterstitial);

        public BannerPosition GetConfigDefaultBannerPosition() => Get<BannerPosition>(AdsConsts.Context.KeyConfigDefaultBannerPosition);

        public AdsConsts.Mediator? GetConfigDefaultMediator() => Get<AdsConsts.Mediator?>(AdsConsts.Context.KeyConfigDefaultMediator);

        public bool GetConfigAutomatedInAppPurchaseTrackingEnabled() =>
            Get<bool>(AdsConsts.Context.KeyConfigAutomatedInAppPurchaseTrackingEnabled);

        /// <summary>Returns the game's app ID for the publisher's ad engine.</summary>
        public string? GetQADEAppId() => Get<string>(AdsConsts.Context.KeyQADEAppId);

        public string? GetAdmobAppIdentifier() => Get<string>(AdsConsts.Context.KeyAdmobAppIdentifier);

        public string? GetAppLovinSdkKey() => Get<string>(AdsConsts.Context.KeyApplovinSdkKey);

        public string? GetVungleAppId() => Get<string>(AdsConsts.Context.KeyVungleAppID);

        public string? GetHeliumAppId() => Get<string>(AdsConsts.Context.KeyHeliumAppId);

        public string? GetHeliumAppSignature() => Get<string>(AdsConsts.Context.KeyHeliumAppSignature);

        /// <summary>
        /// The nullable type keeps a missing setting apart from Randomized, whose value is 0: the
        /// first reads as null, the second as Randomized.
        /// </summary>
        public AdSlotPickBehavior? GetAdSlotPickBehavior() => Get<AdSlotPickBehavior?>(AdsConsts.Context.KeyAdSlotPickBehavior);

        /// <exception cref="InvalidOperationException">No slots are declared.</exception>
        public OrderedDictionary<AdType, AdSlotDefinition[]> GetAdSlots() =>
            ReadSlots(AdsConsts.Context.KeyAdSlots) ?? throw new InvalidOperationException($"{AdsConsts.Context.KeyAdSlots} is required for AdsContext");

        /// <summary>
        /// Returns null if no test slots are stored, which AdSlotManager accepts as an empty set.
        /// </summary>
        public OrderedDictionary<AdType, AdSlotDefinition[]>? GetTestAdSlots() => ReadSlots(AdsConsts.Context.KeyTestAdSlots);

        private OrderedDictionary<AdType, AdSlotDefinition[]>? ReadSlots(string key)
        {
            var storedSlots = Get<List<AdSlotStore>>(key);
            if (storedSlots == null)
            {
                return null;
            }

            var slots = new OrderedDictionary<AdType, AdSlotDefinition[]>();
            foreach (var (slot, type) in storedSlots)
            {
                // Types appear in the order in which they are first met, and slots keep their
                // stored order, which ordered and first-slot picking depend on. Stored banner A,
                // rewarded B and banner C become banner [A, C] and rewarded [B].
                slots[type] = slots.TryGetValue(type, out var previousSlots) ? [.. previousSlots, slot] : [slot];
            }

            return slots;
        }

        private T? Get<T>(string key)
        {
            var value = context.GetData(AdsConsts.Context.Name, key);
            // The null check comes first because casting null to a plain value type such as bool
            // would throw.
            return value == null ? default : (T)value;
        }
    }
}
