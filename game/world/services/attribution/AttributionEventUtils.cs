using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells those who advertise the game of a player's milestones, each once.</summary>
public static class AttributionEventUtils
{
    public const string EventTutorialComplete = "event-tutorial-complete";
    public const string EventDay7 = "event-day-7";
    public const string EventDay30 = "event-day-30";
    public const string EventFirstPurchase = "event-first-purchase";
    public const string EventSecondPurchase = "event-second-purchase";
    public const string EventThirdPurchase = "event-third-purchase";
    public const string EventFourthPurchase = "event-fourth-purchase";

    /// <summary>The player's milestones, counted from the first start of the game.</summary>
    public static InnerMetrics Metrics => PlayerUtils.game.player.metrics ??= new InnerMetrics { FirstSession = Clock.Now };

    /// <summary>Reports a return on the seventh or thirtieth day.</summary>
    public static void OnLaunch()
    {
        var days = (Clock.Now - Metrics.FirstSession).TotalDays;
        if (days is >= 7 and < 8)
        {
            Once(ref Metrics.EventSentDay7, Adjust._OnLaunchDay7);
        }
        else if (days is >= 30 and < 31)
        {
            Once(ref Metrics.EventSentDay30, Adjust._OnLaunchDay30);
        }
    }

    /// <summary>Reports one of the first four purchases, when it has been counted.</summary>
    public static void OnPurchase()
    {
        switch (Metrics.NumPurchasesMade)
        {
            case 1:
                Once(ref Metrics.EventSentFirstPurchase, Adjust._OnFirstTimePurchase, KRVNAttribution._OnFirstTimePurchase);
                break;
            case 2:
                Once(ref Metrics.EventSentSecondPurchase, KRVNAttribution._OnSecondTimePurchase);
                break;
            case 3:
                Once(ref Metrics.EventSentThirdPurchase, KRVNAttribution._OnThirdTimePurchase);
                break;
            case 4:
                Once(ref Metrics.EventSentFourthPurchase, KRVNAttribution._OnFourthTimePurchase);
                break;
        }
    }

    public static void OnTutorialComplete() =>
        Once(ref Metrics.EventSentTutorialComplete, Adjust._OnTutorialComplete, KRVNAttribution._OnTutorialComplete);

    private static void Once(ref bool isSent, params ReadOnlySpan<Action> ways)
    {
        if (!isSent)
        {
            isSent = true;
            foreach (var send in ways)
            {
                send();
            }
        }
    }

    /// <summary>The way through the analytics service, whose adapter forwards what its settings name.</summary>
    public static class Adjust
    {
        public static void _OnLaunchDay7() => Send(EventDay7);

        public static void _OnLaunchDay30() => Send(EventDay30);

        public static void _OnFirstTimePurchase() => Send(EventFirstPurchase);

        public static void _OnTutorialComplete() => Send(EventTutorialComplete);

        private static void Send(string name) => GameServices.GetAnalytics().TrackEvent(name);
    }

    /// <summary>The way through the framework's attribution service.</summary>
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
