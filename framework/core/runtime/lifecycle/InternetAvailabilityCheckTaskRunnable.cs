using Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter.Nexo;

/// <summary>Checks every 15 seconds whether the internet can be reached.</summary>
public sealed class InternetAvailabilityCheckTaskRunnable(NexoPlatformBroadcaster platformBroadcaster) : FrameControlledTaskRunnableAbstract
{
    private bool _previousValue = platformBroadcaster.IsInternetReachable();

    /// <summary>Raised when the connection has been lost or restored. The argument is true if there is a connection.</summary>
    public event EventHandler<bool>? OnStatus;

    public override string Subject => nameof(InternetAvailabilityCheckTaskRunnable);

    public override FrameControlledTaskOptions Options => FrameControlledTaskOptions.TimeBasedExecution;

    public override FrameControlledTaskExecutionState Run()
    {
        var isOnline = platformBroadcaster.IsInternetReachable();
        if (isOnline != _previousValue)
        {
            _previousValue = isOnline;
            OnStatus?.Invoke(this, isOnline);
        }

        return FrameControlledTaskExecutionState.Recurring;
    }

    public override long[]? GetIteratorThresholdList() => [15];
}
