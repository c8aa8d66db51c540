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
    private static readonly TimeSpan ActiveDuration = TimeSpan.FromDays(1);
    private static readonly TimeSpan ActivationsMinDelta = TimeSpan.FromDays(4);
    private static readonly TimeSpan BoosterPackDelayAfterStarterPack = TimeSpan.FromDays(1);

    /// <param name="canInitiateEvent">Whether the question may open the offer when its time has come.</param>
    public OfferStatus GetOfferStatus(string offerName, bool canInitiateEvent)
    {
        var isAllowed = (offerName == OFFER_STARTER_PACK && IsPlayerAt(StarterPackLevel))
            || (offerName == OFFER_BOOSTER_PACK && IsPlayerAt(BoosterPackLevel) && IsStarterPackOver());
        return isAllowed ? GetWindow(offerName, canInitiateEvent) : new OfferStatus();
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
        var (first, second) = (ReadTime(FirstKey(OFFER_STARTER_PACK)), ReadTime(SecondKey(OFFER_STARTER_PACK)));
        var isDone = PlayerUtils.game.player.hasStarterPack || (first != null && second != null);
        return isDone && Clock.UtcNow - (second ?? first) >= ActiveDuration + BoosterPackDelayAfterStarterPack;
    }

    private static OfferStatus GetWindow(string offerName, bool canInitiateEvent)
    {
        if (ReadTime(FirstKey(offerName)) is not { } first)
        {
            return canInitiateEvent ? Open(FirstKey(offerName), false) : new OfferStatus();
        }

        var sinceFirst = Clock.UtcNow - first;
        if (sinceFirst < ActivationsMinDelta)
        {
            return Continue(sinceFirst, false);
        }

        if (ReadTime(SecondKey(offerName)) is { } second)
        {
            return Continue(Clock.UtcNow - second, true);
        }

        return canInitiateEvent ? Open(SecondKey(offerName), true) : new OfferStatus();
    }

    private static OfferStatus Open(string key, bool isLastChance)
    {
        GameServices.GetDB().SetString(key, Clock.UtcNow.ToString(CultureInfo.InvariantCulture), true);
        return new OfferStatus { isActive = true, timeLeft = ActiveDuration, isNewActivation = true, isLastChance = isLastChance };
    }

    private static OfferStatus Continue(TimeSpan sinceOpening, bool isLastChance) => sinceOpening < ActiveDuration
        ? new OfferStatus { isActive = true, timeLeft = ActiveDuration - sinceOpening, isLastChance = isLastChance }
        : new OfferStatus();

    private static DateTime? ReadTime(string key) => DateTime.TryParse(
        GameServices.GetDB().GetString(key, ""),
        CultureInfo.InvariantCulture,
        DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal,
        out var time) ? time : null;

    private static string FirstKey(string offerName) => offerName + "_activation1";

    private static string SecondKey(string offerName) => offerName + "_activation2";
}
