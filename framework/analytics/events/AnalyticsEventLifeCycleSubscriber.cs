using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.SortedEventSubscribers;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>Tells the event SDK of pauses and of the end, before every other ordered listener.</summary>
public sealed class AnalyticsEventLifeCycleSubscriber : InternalEventSubscriber
{
    public AnalyticsEventLifeCycleSubscriber(VAnalytics analytics)
        : base(int.MinValue, nameof(AnalyticsEventLifeCycleSubscriber))
    {
        ArgumentNullException.ThrowIfNull(analytics);
        OnPauseStateChanged += (_, args) => analytics.HandlePause(args.IsPaused);
        OnQuit += (_, _) => analytics.Terminate();
    }
}
