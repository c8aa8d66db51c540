using Quenza.Core.QLogger;
using Quenza.Core.Tasks;

namespace Quenza.Core.Net;

/// <content>Checks the connection periodically.</content>
public abstract partial class NetStatusCommon
{
    private CancellationTokenSource? _periodicCheck;

    public override void StartPeriodicCheck()
    {
        if (!IsDisposed && _periodicCheck == null)
        {
            Log<NetStatusCommon>.Trace("Starting periodic check.");
            _periodicCheck = new CancellationTokenSource();
            _ = CheckPeriodically(_periodicCheck.Token);
        }
    }

    public override void StopPeriodicCheck()
    {
        _periodicCheck?.Cancel();
        _periodicCheck = null;
    }

    private async Task CheckPeriodically(CancellationToken end)
    {
        while (!end.IsCancellationRequested)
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

            if (!end.IsCancellationRequested)
            {
                await TaskUtil.Delay(Settings.CheckPause, end, ThreadDispatcher).End();
            }
        }

        Log<NetStatusCommon>.Trace("Exiting periodic check.");
    }
}
