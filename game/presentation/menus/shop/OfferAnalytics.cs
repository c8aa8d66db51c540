/*
 * Reads an offer's status without letting the lookup start the offer, and reports the step with
 * the remaining time in whole seconds.
 */
namespace Vrelworks.Orchado;

/// <summary>Sends analytics events about limited-time offers.</summary>
internal static class OfferAnalytics
{
    public static void Send(string step, string offer)
    {
        var status = GameServices.GetOffers().GetOfferStatus(offer, canInitiateEvent: false);
        var offerKind = status.isLastChance ? "final_offer" : "first_time";
        AnalyticsUtils.SendOfferEvent(step, offerKind, (int)status.timeLeft.TotalSeconds, offer);
    }
}
