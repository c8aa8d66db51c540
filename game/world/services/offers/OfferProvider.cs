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
    // Under these the times are kept at which an offer was opened first and last.
    private static readonly (string First, string Last) StarterPackKeys = (OFFER_STARTER_PACK + "_activation1", OFFER_STARTER_PACK + "_activation2");
    private static readonly (string First, string Last) BoosterPackKeys = (OFFER_BOOSTER_PACK + "_activation1", OFFER_BOOSTER_PACK + "_activation2");

    private static readonly TimeSpan ActiveDuration = TimeSpan.FromDays(1);
    private static readonly TimeSpan ActivationsMinDelta = TimeSpan.FromDays(4);
    private static readonly TimeSpan BoosterPackDelayAfterStarterPack = TimeSpan.FromDays(1);

    /// <param name="canInitiateEvent">Whether the question may open the offer when its time has come.</param>
    public OfferStatus GetOfferStatus(string offerName, bool canInitiateEvent)
    {
        if (offerName == OFFER_STARTER_PACK && IsPlayerAt(StarterPackLevel))
        {
            return GetWindow(StarterPackKeys, canInitiateEvent);
        }

        return offerName == OFFER_BOOSTER_PACK && IsPlayerAt(BoosterPackLevel) && IsStarterPackOver()
            ? GetWindow(BoosterPackKeys, canInitiateEvent)
            : default;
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

    /// <summary>Whether the starter pack was bought, or offered twice, and its last offer is over for a day.</summary>
    private static bool IsStarterPackOver()
    {
        var (first, second) = (ReadTime(StarterPackKeys.First), ReadTime(StarterPackKeys.Last));
        var isDone = PlayerUtils.game.player.hasStarterPack || (first != null && second != null);
        return isDone && Clock.UtcNow - (second ?? first) >= ActiveDuration + BoosterPackDelayAfterStarterPack;
    }

    private static OfferStatus GetWindow((string First, string Last) keys, bool canInitiateEvent)
    {
        if (ReadTime(keys.First) is not { } first)
        {
            return canInitiateEvent ? Open(keys.First, false) : default;
        }

        var sinceFirst = Clock.UtcNow - first;
        if (sinceFirst < ActivationsMinDelta)
        {
            return Continue(sinceFirst, false);
        }

        if (ReadTime(keys.Last) is { } second)
        {
            return Continue(Clock.UtcNow - second, true);
        }

        return canInitiateEvent ? Open(keys.Last, true) : default;
    }

    private static OfferStatus Open(string key, bool isLastChance)
    {
        GameServices.GetDB().SetString(key, Clock.UtcNow.ToString(CultureInfo.InvariantCulture), true);
        return new OfferStatus { isActive = true, timeLeft = ActiveDuration, isNewActivation = true, isLastChance = isLastChance };
    }

    private static OfferStatus Continue(TimeSpan sinceOpening, bool isLastChance) => sinceOpening < ActiveDuration
        ? new OfferStatus { isActive = true, timeLeft = ActiveDuration - sinceOpening, isLastChance = isLastChance }
        : default;

    /// <summary>None before the opening. A time that is still to come was written by a wrong clock and counts for none.</summary>
    private static DateTime? ReadTime(string key)
    {
        const DateTimeStyles Utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        var text = GameServices.GetDB().GetString(key, "");
        return DateTime.TryParse(text, CultureInfo.InvariantCulture, Utc, out var time) && time <= Clock.UtcNow ? time : null;
    }
}
