using Quenza.Core.QLogger;
using Quenza.Core.Tasks;

namespace Quenza.Core.Net;

/// <content>Checks the connection periodically.</content>
public abstract partial class NetStatusCommon
{
    private CancellationTokenSource? _periodicCheckCancellation;

    public override void StartPeriodicCheck()
    {
        if (!IsDisposed && _periodicCheckCancellation == null)
        {
            Log<NetStatusCommon>.Trace("Starting periodic check.");
            _periodicCheckCancellation = new CancellationTokenSource();
            _ = CheckPeriodically(_periodicCheckCancellation.Token);
        }
    }

    public override void StopPeriodicCheck()
    {
        _periodicCheckCancellation?.Cancel();
        _periodicCheckCancellation = null;
    }

    private async Task CheckPeriodically(CancellationToken cancellationToken)
    {
        while (!cancellationToken.IsCancellationRequested)
        {
            Log<NetStatusCommon>.Trace("Running periodic net status check now.");
            try
            {
                await ActiveCheck().ConfigureAwait(true);
            }
            catch (Exception e)
            {
                Log<NetStatusCommon>.Info(e, "Error during active check, ignoring.");
            }

            if (!cancellationToken.IsCancellationRequested)
            {
                await TaskUtil.Delay(Settings.CheckDelay, cancellationToken, ThreadDispatcher).SuppressThrowing();
            }
        }

        Log<NetStatusCommon>.Trace("Exiting periodic check.");
    }
}
