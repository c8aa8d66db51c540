using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

/// <summary>Offers the starter pack and later the booster pack to the player.</summary>
/// <remarks>Each pack is offered twice, for one day each time. The two offers start at least four days apart.</remarks>
public class OfferProvider : AbstractService, IService
{
    public static readonly string OFFER_STARTER_PACK = "OFFER_STARTER_PACK";
    public static readonly string OFFER_BOOSTER_PACK = "OFFER_BOOSTER_PACK";

    private const int MinimumGameIndex = 2;
    private const int StarterPackLevel = 3;
    private const int BoosterPackLevel = 5;

    // The keys for storing the start times of the first and the second offer.
    private readonly string starterPack_activationDbKey1 = OFFER_STARTER_PACK + "_activation1";
    private readonly string starterPack_activationDbKey2 = OFFER_STARTER_PACK + "_activation2";
    private readonly TimeSpan starterPack_activeDuration = TimeSpan.FromDays(1);
    private readonly TimeSpan starterPack_activationsMinDelta = TimeSpan.FromDays(4);

    private readonly string boosterPack_activationDbKey1 = OFFER_BOOSTER_PACK + "_activation1";
    private readonly string boosterPack_activationDbKey2 = OFFER_BOOSTER_PACK + "_activation2";
    private readonly TimeSpan boosterPack_delayAfterStarterPack = TimeSpan.FromDays(1);
    private readonly TimeSpan boosterPack_activeDuration = TimeSpan.FromDays(1);
    private readonly TimeSpan boosterPack_activationsMinDelta = TimeSpan.FromDays(4);

    private readonly string lastPurchaseDbKey = "OFFER_last_purchase";
    private readonly TimeSpan delayAfterPurchase = TimeSpan.FromHours(1);

    /// <summary>
    /// Whether the player has paid or asked for the approval of a purchase within the last hour. No offer should start then, because it
    /// could contain what they have just bought.
    /// </summary>
    public bool HasPaidRecently => Clock.UtcNow - ReadTime(lastPurchaseDbKey) < delayAfterPurchase;

    private OfferSchedule StarterPack =>
        new(starterPack_activationDbKey1, starterPack_activationDbKey2, starterPack_activeDuration, starterPack_activationsMinDelta);

    private OfferSchedule BoosterPack =>
        new(boosterPack_activationDbKey1, boosterPack_activationDbKey2, boosterPack_activeDuration, boosterPack_activationsMinDelta);

    /// <summary>
    /// Returns whether a pack is currently offered, and for how long. Starts the offer if it is due and <paramref name="canInitiateEvent"/>
    /// is true.
    /// </summary>
    /// <param name="canInitiateEvent">Whether this call may start the offer if it is due.</param>
    public OfferStatus GetOfferStatus(string offerName, bool canInitiateEvent)
    {
        if (offerName == OFFER_STARTER_PACK && HasReachedLevel(StarterPackLevel))
        {
            return StarterPack.GetOrStartPeriod(canInitiateEvent);
        }

        if (offerName == OFFER_BOOSTER_PACK && HasReachedLevel(BoosterPackLevel) && IsBoosterPackDue())
        {
            return BoosterPack.GetOrStartPeriod(canInitiateEvent);
        }

        return default;
    }

    /// <summary>Prevents new offers for one hour, because the player has paid or is waiting for the approval of a purchase.</summary>
    public void DelayNewOffers() => WriteTime(lastPurchaseDbKey);

    /// <summary>Does nothing. Offer times are deleted only together with all other player data.</summary>
    public void ResetOfferStatus(string offerName)
    {
    }

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    private static bool HasReachedLevel(int level) =>
        GameServices.GetDB().GetInt("game_index", 0) >= MinimumGameIndex && PlayerUtils.game.player.xpLevel >= level;

    /// <summary>Returns a stored time, or null if there is none or if it is in the future because the clock was wrong.</summary>
    private static DateTime? ReadTime(string key)
    {
        const DateTimeStyles UtcStyles = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        var text = GameServices.GetDB().GetString(key, "");
        var isTimeValid = DateTime.TryParse(text, CultureInfo.InvariantCulture, UtcStyles, out var time);
        return isTimeValid && time <= Clock.UtcNow ? time : null;
    }

    private static void WriteTime(string key) =>
        GameServices.GetDB().SetString(key, Clock.UtcNow.ToString(CultureInfo.InvariantCulture), flush: true);

    /// <summary>
    /// Returns whether the booster pack can be offered. The starter pack must have been bought, or offered twice, and its last offer must
    /// have ended at least one day ago.
    /// </summary>
    private bool IsBoosterPackDue()
    {
        var firstOfferTime = ReadTime(starterPack_activationDbKey1);
        var lastOfferTime = ReadTime(starterPack_activationDbKey2);
        var isBoughtOrOfferedTwice = PlayerUtils.game.player.hasStarterPack || (firstOfferTime != null && lastOfferTime != null);
        // If the starter pack was never offered, this is null, and the comparison below is false.
        var timeSinceOffer = Clock.UtcNow - (lastOfferTime ?? firstOfferTime);
        return isBoughtOrOfferedTwice && timeSinceOffer >= starterPack_activeDuration + boosterPack_delayAfterStarterPack;
    }

    /// <summary>The two periods in which a pack is offered.</summary>
    /// <param name="LastChanceDelay">The minimum time between the starts of the two periods.</param>
    private readonly record struct OfferSchedule(
        string FirstStartKey, string LastChanceStartKey, TimeSpan Duration, TimeSpan LastChanceDelay)
    {
        /// <summary>
        /// Returns whether the pack is currently offered, and for how long. Starts a new period if one is due and
        /// <paramref name="canStartPeriod"/> is true.
        /// </summary>
        /// <param name="canStartPeriod">Whether this call may start a period that is due.</param>
        public OfferStatus GetOrStartPeriod(bool canStartPeriod)
        {
            var firstStart = ReadTime(FirstStartKey);
            if (firstStart == null)
            {
                return canStartPeriod ? StartPeriod(FirstStartKey, isLastChance: false) : default;
            }

            var timeSinceFirstStart = Clock.UtcNow - firstStart.Value;
            if (timeSinceFirstStart < LastChanceDelay)
            {
                return GetStatusOfPeriod(timeSinceFirstStart, isLastChance: false);
            }

            var lastChanceStart = ReadTime(LastChanceStartKey);
            if (lastChanceStart != null)
            {
                return GetStatusOfPeriod(Clock.UtcNow - lastChanceStart.Value, isLastChance: true);
            }

            return canStartPeriod ? StartPeriod(LastChanceStartKey, isLastChance: true) : default;
        }

        private OfferStatus StartPeriod(string key, bool isLastChance)
        {
            WriteTime(key);
            return new OfferStatus { isActive = true, timeLeft = Duration, isNewActivation = true, isLastChance = isLastChance };
        }

        private OfferStatus GetStatusOfPeriod(TimeSpan timeSinceStart, bool isLastChance)
        {
            if (timeSinceStart >= Duration)
            {
                return default;
            }

            return new OfferStatus { isActive = true, timeLeft = Duration - timeSinceStart, isLastChance = isLastChance };
        }
    }
}
