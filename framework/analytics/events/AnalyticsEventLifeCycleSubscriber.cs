using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.SortedEventSubscribers;

namespace Vrelworks.Framework.Services.Analytics.Events;

/// <summary>
/// Notifies the studio's event SDK when the game pauses, resumes or quits. All other instances of <see cref="SortedEventSubscriber"/> are
/// notified later.
/// </summary>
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
