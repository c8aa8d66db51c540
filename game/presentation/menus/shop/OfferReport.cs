/*
 * Combines a step with the offer's current status, cutting the remaining time to whole seconds:
 * 90.9 becomes 90.
 */
namespace Vrelworks.Orchado;

/// <summary>Sends analytics events about limited-time offers.</summary>
internal static class OfferReport
{
    public static void Send(string step, string offer)
    {
        var status = GameServices.GetOffers().GetOfferStatus(offer, false);
        AnalyticsUtils.SendOfferEvent(step, status.isLastChance ? "final_offer" : "first_time", (int)status.timeLeft.TotalSeconds, offer);
    }
}
