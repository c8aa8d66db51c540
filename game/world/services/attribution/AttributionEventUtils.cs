using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Reports each of the player's milestones to the attribution providers once.</summary>
public static class AttributionEventUtils
{
    public const string EventTutorialComplete = "event-tutorial-complete";
    public const string EventDay7 = "event-day-7";
    public const string EventDay30 = "event-day-30";
    public const string EventFirstPurchase = "event-first-purchase";
    public const string EventSecondPurchase = "event-second-purchase";
    public const string EventThirdPurchase = "event-third-purchase";
    public const string EventFourthPurchase = "event-fourth-purchase";

    /// <summary>The time of the player's first session, the number of purchases, and which milestones have been reported.</summary>
    public static InnerMetrics Metrics => PlayerUtils.game.player.metrics ??= new InnerMetrics { FirstSession = Clock.Now };

    /// <summary>
    /// Reports to the attribution providers that the player has started the game on the seventh or thirtieth day after the first session.
    /// </summary>
    public static void OnLaunch()
    {
        var days = (Clock.Now - Metrics.FirstSession).TotalDays;
        if (days is >= 7 and < 8)
        {
            SendOnce(ref Metrics.EventSentDay7, Adjust._OnLaunchDay7);
        }
        else if (days is >= 30 and < 31)
        {
            SendOnce(ref Metrics.EventSentDay30, Adjust._OnLaunchDay30);
        }
    }

    /// <summary>
    /// Reports each of the player's first four purchases to the attribution providers. Must be called after the purchase has been counted.
    /// </summary>
    public static void OnPurchase()
    {
        switch (Metrics.NumPurchasesMade)
        {
            case 1:
                SendOnce(ref Metrics.EventSentFirstPurchase, Adjust._OnFirstTimePurchase, KRVNAttribution._OnFirstTimePurchase);
                break;
            case 2:
                SendOnce(ref Metrics.EventSentSecondPurchase, KRVNAttribution._OnSecondTimePurchase);
                break;
            case 3:
                SendOnce(ref Metrics.EventSentThirdPurchase, KRVNAttribution._OnThirdTimePurchase);
                break;
            case 4:
                SendOnce(ref Metrics.EventSentFourthPurchase, KRVNAttribution._OnFourthTimePurchase);
                break;
        }
    }

    public static void OnTutorialComplete() =>
        SendOnce(ref Metrics.EventSentTutorialComplete, Adjust._OnTutorialComplete, KRVNAttribution._OnTutorialComplete);

    /// <summary>
    /// Calls the given actions, each of which sends an event to one provider. Does nothing if the event has been sent before.
    /// </summary>
    private static void SendOnce(ref bool isSent, params ReadOnlySpan<Action> sendActions)
    {
        if (isSent)
        {
            return;
        }

        isSent = true;
        foreach (var send in sendActions)
        {
            send();
        }
    }

    /// <summary>
    /// Sends events to the analytics service, which forwards them to the attribution provider if they are listed in the provider's
    /// settings.
    /// </summary>
    public static class Adjust
    {
        public static void _OnLaunchDay7() => Send(EventDay7);

        public static void _OnLaunchDay30() => Send(EventDay30);

        public static void _OnFirstTimePurchase() => Send(EventFirstPurchase);

        public static void _OnTutorialComplete() => Send(EventTutorialComplete);

        private static void Send(string name) => GameServices.GetAnalytics().TrackEvent(name);
    }

    /// <summary>Sends events directly to the framework's attribution service.</summary>
    public static class KRVNAttribution
    {
        public static void _OnFirstTimePurchase() => Send(EventFirstPurchase);

        public static void _OnSecondTimePurchase() => Send(EventSecondPurchase);

        public static void _OnThirdTimePurchase() => Send(EventThirdPurchase);

        public static void _OnFourthTimePurchase() => Send(EventFourthPurchase);

        public static void _OnTutorialComplete() => Send(EventTutorialComplete);

        private static void Send(string key) => GameServices.GetKRVNAttributionService().SendAttributionEvent(key, null);
    }
}
