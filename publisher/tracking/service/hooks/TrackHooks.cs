/*
 * Passes tracking notifications from the SDK to subscribers. Each internal Raise method first asks
 * IsUsable whether the object has been disposed, and then hands its event to SafeInvoke with new
 * arguments. Disposal only sets a flag: later Raise calls deliver nothing, while subscribers stay
 * attached.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Raises events when the game receives an app load ID, and when new track calls are logged. Handlers run on the calling thread, and their
/// exceptions are logged.
/// </summary>
public class TrackHooks : TrackHooksBase
{
    /// <summary>
    /// Volatile, because Dispose and the Raise methods can run on different threads without a lock.
    /// Nothing resets it, so disposal is final and a second Dispose changes nothing.
    /// </summary>
    private volatile bool _isDisposed;

    public override event EventHandler<AppLoadIdInitializedEventArgs>? AppLoadIdInitialized;

    public override event EventHandler<AppLoadIdRefreshedEventArgs>? AppLoadIdRefreshed;

    public override event EventHandler<TrackCallsGeneratedEventArgs>? TrackCallsGenerated;

    internal void RaiseAppLoadIdInitialized(long appLoadId)
    {
        if (IsUsable(nameof(RaiseAppLoadIdInitialized)))
        {
            AppLoadIdInitialized.SafeInvoke(Log<TrackHooks>.Instance, this, new AppLoadIdInitializedEventArgs(appLoadId));
        }
    }

    internal void RaiseAppLoadIdRefreshed(long appLoadId)
    {
        if (IsUsable(nameof(RaiseAppLoadIdRefreshed)))
        {
            AppLoadIdRefreshed.SafeInvoke(Log<TrackHooks>.Instance, this, new AppLoadIdRefreshedEventArgs(appLoadId));
        }
    }

    internal void RaiseTrackCallsGenerated(string trackType, int count)
    {
        if (IsUsable(nameof(RaiseTrackCallsGenerated)))
        {
            TrackCallsGenerated.SafeInvoke(Log<TrackHooks>.Instance, this, new TrackCallsGeneratedEventArgs(trackType, count));
        }
    }

    protected override void Dispose(bool disposing) => _isDisposed = true;

    /// <summary>
    /// Returns true until disposal. After that, the precondition fails with the name of the skipped
    /// method in its message.
    /// </summary>
    private bool IsUsable(string operation) =>
        Preconditions.False(_isDisposed, "TrackHooks was already disposed when calling {0}()", operation);
}
