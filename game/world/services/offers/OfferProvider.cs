using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Orchado;

/// <summary>
/// Offers two packs to the player, each for a day, and once more for a day at the earliest four days after its first opening.
/// The booster pack follows the starter pack.
/// </summary>
public class OfferProvider : AbstractService, IService
{
    public static readonly string OFFER_STARTER_PACK = "OFFER_STARTER_PACK";
    public static readonly string OFFER_BOOSTER_PACK = "OFFER_BOOSTER_PACK";

    private const int FirstGameIndex = 2;
    private const int StarterPackLevel = 3;
    private const int BoosterPackLevel = 5;

    // Under the keys the times are kept at which an offer was opened first and last.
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

    /// <summary>Whether the player has paid a short while ago. In a pack that begins now he would find what he has just bought.</summary>
    public bool HasJustPaid => Clock.UtcNow - ReadTime(lastPurchaseDbKey) < delayAfterPurchase;

    private Window StarterPack =>
        new(starterPack_activationDbKey1, starterPack_activationDbKey2, starterPack_activeDuration, starterPack_activationsMinDelta);

    private Window BoosterPack =>
        new(boosterPack_activationDbKey1, boosterPack_activationDbKey2, boosterPack_activeDuration, boosterPack_activationsMinDelta);

    /// <param name="canInitiateEvent">Whether the question may open the offer when its time has come.</param>
    public OfferStatus GetOfferStatus(string offerName, bool canInitiateEvent)
    {
        if (offerName == OFFER_STARTER_PACK && IsPlayerAt(StarterPackLevel))
        {
            return StarterPack.Ask(canInitiateEvent);
        }

        return offerName == OFFER_BOOSTER_PACK && IsPlayerAt(BoosterPackLevel) && IsStarterPackOver()
            ? BoosterPack.Ask(canInitiateEvent)
            : default;
    }

    /// <summary>Lets new offers wait, because the player has paid, or has asked somebody to.</summary>
    public void NotePurchase() => WriteTime(lastPurchaseDbKey);

    /// <summary>An offer cannot be begun anew: its times go only with all other data of the player.</summary>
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

    private static bool IsPlayerAt(int level) =>
        GameServices.GetDB().GetInt("game_index", 0) >= FirstGameIndex && PlayerUtils.game.player.xpLevel >= level;

    /// <summary>A time that is still to come was written by a wrong clock and counts for none.</summary>
    private static DateTime? ReadTime(string key)
    {
        const DateTimeStyles Utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        var text = GameServices.GetDB().GetString(key, "");
        return DateTime.TryParse(text, CultureInfo.InvariantCulture, Utc, out var time) && time <= Clock.UtcNow ? time : null;
    }

    private static void WriteTime(string key) => GameServices.GetDB().SetString(key, Clock.UtcNow.ToString(CultureInfo.InvariantCulture), true);

    /// <summary>Whether the starter pack was bought, or offered twice, and its last offer is over for long enough.</summary>
    private bool IsStarterPackOver()
    {
        var (first, second) = (ReadTime(starterPack_activationDbKey1), ReadTime(starterPack_activationDbKey2));
        var isDone = PlayerUtils.game.player.hasStarterPack || (first != null && second != null);
        return isDone && Clock.UtcNow - (second ?? first) >= starterPack_activeDuration + boosterPack_delayAfterStarterPack;
    }

    /// <summary>The two times at which an offer is open.</summary>
    /// <param name="MinDelta">From the first opening to the last one, at least.</param>
    private readonly record struct Window(string FirstKey, string LastKey, TimeSpan Duration, TimeSpan MinDelta)
    {
        public OfferStatus Ask(bool canOpen)
        {
            if (ReadTime(FirstKey) is not { } first)
            {
                return canOpen ? Open(FirstKey, false) : default;
            }

            var sinceFirst = Clock.UtcNow - first;
            if (sinceFirst < MinDelta)
            {
                return Continue(sinceFirst, false);
            }

            if (ReadTime(LastKey) is { } last)
            {
                return Continue(Clock.UtcNow - last, true);
            }

            return canOpen ? Open(LastKey, true) : default;
        }

        private OfferStatus Open(string key, bool isLastChance)
        {
            WriteTime(key);
            return new OfferStatus { isActive = true, timeLeft = Duration, isNewActivation = true, isLastChance = isLastChance };
        }

        private OfferStatus Continue(TimeSpan sinceOpening, bool isLastChance) => sinceOpening < Duration
            ? new OfferStatus { isActive = true, timeLeft = Duration - sinceOpening, isLastChance = isLastChance }
            : default;
    }
}
