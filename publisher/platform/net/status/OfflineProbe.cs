using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Sends a small request at regular intervals while the device appears to be offline, to detect when it is online again.</summary>
/// <remarks>The <see cref="NetStatusBase"/> evaluates the responses.</remarks>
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
            await TaskUtil.Delay(settings.CheckPause, _end.Token, threadDispatcher).End();
            if (!_end.IsCancellationRequested && !netStatus.IsOnline)
            {
                await Ask(webClient, settings).End();
            }
        }
    }

    private static async Task Ask(WebClientBase webClient, NetSettings settings)
    {
        using var request = webClient.CreateRequest(WebMethod.Get, NetStatus.TestUrlOf(settings), null);
        if (request != null)
        {
            request.TimeoutTimeSpan = settings.ActiveCheckTimeoutTimeSpan;
            await request.Send().End();
        }
    }
}
