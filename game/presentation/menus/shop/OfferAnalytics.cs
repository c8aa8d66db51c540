namespace Vrelworks.Orchado;

/// <summary>Sends analytics events about limited-time offers.</summary>
internal static class OfferAnalytics
{
    public static void Send(string step, string offer)
    {
        var status = GameServices.GetOffers().GetOfferStatus(offer, canInitiateEvent: false);
        var kind = status.isLastChance ? "final_offer" : "first_time";
        AnalyticsUtils.SendOfferEvent(step, kind, (int)status.timeLeft.TotalSeconds, offer);
    }
}
