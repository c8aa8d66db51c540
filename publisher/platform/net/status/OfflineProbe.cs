using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Sends a small request at regular intervals while the device appears to be offline, to detect when it is back online.</summary>
/// <remarks>Only sends the requests. <see cref="NetStatusBase"/> evaluates their responses.</remarks>
public sealed class OfflineProbe : IDisposable
{
    private readonly CancellationTokenSource _cancellation = new();

    public OfflineProbe(WebClientBase webClient, NetStatusBase netStatus, NetSettings settings, ThreadDispatcherBase threadDispatcher) =>
        _ = ProbePeriodically(webClient, netStatus, settings, threadDispatcher);

    public void Dispose() => _cancellation.Cancel();

    private async Task ProbePeriodically(
        WebClientBase webClient, NetStatusBase netStatus, NetSettings settings, ThreadDispatcherBase threadDispatcher)
    {
        while (!_cancellation.IsCancellationRequested)
        {
            await TaskUtil.Delay(settings.CheckDelay, _cancellation.Token, threadDispatcher).SuppressThrowing();
            if (!_cancellation.IsCancellationRequested && !netStatus.IsOnline)
            {
                await SendProbe(webClient, settings).SuppressThrowing();
            }
        }
    }

    private static async Task SendProbe(WebClientBase webClient, NetSettings settings)
    {
        using var request = webClient.CreateRequest(WebMethod.Get, NetStatus.GetTestUrl(settings), payload: null);
        if (request != null)
        {
            request.TimeoutTimeSpan = settings.ActiveCheckTimeoutTimeSpan;
            await request.Send().SuppressThrowing();
        }
    }
}
