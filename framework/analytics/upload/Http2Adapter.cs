using System.Net;
using System.Text;
using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Analytics.Events.Upload;

/// <summary>Sends events in parallel over one HTTP/2 connection. Each request calls back exactly once, on the main thread.</summary>
public sealed class Http2Adapter : IHttpAdapter, IRejectionReporter
{
    private const string Accepted = "ok";
    private const int MaxLoggedBodyLength = 300;
    private static readonly TimeSpan RequestTimeout = TimeSpan.FromSeconds(60);
    private static readonly Logger Logger = Logger.Factory.Create<Http2Adapter>();

    /// <summary>Errors that were already logged for the current requests, so that a server that rejects a whole batch is logged only once.</summary>
    private readonly HashSet<string> _loggedErrors = [];
    private int _pendingRequestCount;

    public event Action<long>? OnRejected;

    /// <summary>Sets the timeout in seconds for pings, which applies to the connections to all servers.</summary>
    public static void SetHttp2PingTimeout(int timeout) => WebGateway.PingTimeout = TimeSpan.FromSeconds(timeout);

    public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
    {
        if (SunsetActivation.IsPhase2)
        {
            onFailure(uid);
            return;
        }

        Guard.FireAndForget(SendAndReport(uid, config.GetEventEndPoint(anEvent), anEvent, onSuccess, onFailure));
    }

    public void SendAttribution(VAConfig config, Event attributionEvent, Action<long> onSuccess, Action<long> onFailure, long uid) =>
        SendEvent(config, attributionEvent, onSuccess, onFailure, uid);

    private static async Task<UploadResponse> SendRequest(HttpClient client, string url, byte[] postData)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, url)
        {
            Content = new ByteArrayContent(postData),
            Version = HttpVersion.Version20,
            VersionPolicy = HttpVersionPolicy.RequestVersionOrLower,
        };
        using var end = new CancellationTokenSource(RequestTimeout, Clock.Source);
        try
        {
            using var response = await client.SendAsync(request, end.Token).ConfigureAwait(false);
            return new UploadResponse("Finished", (int)response.StatusCode, await response.Content.ReadAsStringAsync(end.Token).ConfigureAwait(false), null);
        }
        catch (OperationCanceledException) when (end.IsCancellationRequested)
        {
            return new UploadResponse("TimedOut", 0, "", null);
        }
        catch (Exception e)
        {
            return new UploadResponse("Error", 0, "", e.Message);
        }
    }

    private async Task SendAndReport(long uid, string url, Event anEvent, Action<long> onSuccess, Action<long> onFailure)
    {
        // Taken at once: a request may wait for its turn until somebody else answers at the door.
        var (client, postData) = (WebGateway.Client, Encoding.UTF8.GetBytes(anEvent.ToJson()));
        if (_pendingRequestCount++ == 0)
        {
            _loggedErrors.Clear();
        }

        var answer = await Task.Run(() => SendRequest(client, url, postData)).ConfigureAwait(true);
        _pendingRequestCount--;
        UploadLog.Add(anEvent, answer.Status == 0 ? answer.Error ?? answer.Outcome : $"{answer.Status} {Truncate(answer.Body)}");
        if (answer is { Status: (>= 200 and < 300) or 304, Body: Accepted })
        {
            Guard.Run(onSuccess, uid);
            return;
        }

        LogErrorOnce(answer);
        if (answer.Status != 0)
        {
            Guard.Run(() => OnRejected?.Invoke(uid));
        }

        Guard.Run(onFailure, uid);
    }

    private void LogErrorOnce(UploadResponse answer)
    {
        var complaint = answer switch
        {
            { Status: not 0 } => $"There was an error while sending event, event will be buffered in local storage. Code: {answer.Status}, Details: {Truncate(answer.Body)}",
            { Error: not null } => $"There was an error while sending event. State: {answer.Outcome}, Message: {answer.Error}",
            _ => $"There was an error while sending event. State: {answer.Outcome}, No additional information.",
        };
        if (_loggedErrors.Add(complaint))
        {
            Logger.Warn(complaint);
        }
    }

    private static string Truncate(string body) => body[..Math.Min(body.Length, MaxLoggedBodyLength)];

    private sealed record UploadResponse(string Outcome, int Status, string Body, string? Error);
}
