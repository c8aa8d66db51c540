namespace Vrelworks.Orchado;

/// <summary>Reports what the player does with an offer whose time runs.</summary>
internal static class OfferReport
{
    public static void Send(string step, string offer)
    {
        var status = GameServices.GetOffers().GetOfferStatus(offer, false);
        AnalyticsUtils.SendOfferEvent(step, status.isLastChance ? "final_offer" : "first_time", (int)status.timeLeft.TotalSeconds, offer);
    }
}
