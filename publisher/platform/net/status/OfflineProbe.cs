using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>
/// Sends a small request from time to time while the device seems offline, so that it is found online again although nobody else sends
/// anything. What the answer means is up to the network status.
/// </summary>
public sealed class OfflineProbe : IDisposable
{
    private readonly CancellationTokenSource _end = new();

    public OfflineProbe(WebClientBase webClient, NetStatusBase netStatus, NetSettings settings, ThreadDispatcherBase threadDispatcher) =>
        _ = Run(webClient, netStatus, settings, threadDispatcher);

    public void Dispose() => _end.Cancel();

    private async Task Run(WebClientBase webClient, NetStatusBase netStatus, NetSettings settings, ThreadDispatcherBase threadDispatcher)
    {
        while (!_end.IsCancellationRequested)
        {
            await TaskUtil.Delay(settings.CheckPause, _end.Token, threadDispatcher).WhenEnded();
            if (!_end.IsCancellationRequested && !netStatus.IsOnline)
            {
                await Ask(webClient, settings).WhenEnded();
            }
        }
    }

    private static async Task Ask(WebClientBase webClient, NetSettings settings)
    {
        using var request = webClient.CreateRequest(WebMethod.Get, NetStatus.TestUrlOf(settings), null);
        if (request != null)
        {
            request.TimeoutTimeSpan = settings.ActiveCheckTimeoutTimeSpan;
            await request.Send().WhenEnded();
        }
    }
}
