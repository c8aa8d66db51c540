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

    /// <summary>The errors logged for the current requests. If the server rejects a whole batch, its error is logged only once.</summary>
    private readonly HashSet<string> _loggedErrors = [];
    private int _pendingRequestCount;

    public event Action<long>? OnRejected;

    /// <summary>Sets the timeout in seconds for pings, which applies to the connections to all servers.</summary>
    public static void SetHttp2PingTimeout(int timeout) => SharedHttp.PingTimeout = TimeSpan.FromSeconds(timeout);

    public void SendEvent(VAConfig config, Event anEvent, Action<long> onSuccess, Action<long> onFailure, long uid)
    {
        if (SunsetActivation.IsPhase2)
        {
            onFailure(uid);
            return;
        }

        // Serialized before the task starts, so that the caller receives the exception if this fails.
        var body = Encoding.UTF8.GetBytes(anEvent.ToJson());
        SafeInvoker.FireAndForget(SendAndReport(uid, config.GetEventEndPoint(anEvent), anEvent, body, onSuccess, onFailure));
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
        using var timeout = new CancellationTokenSource(RequestTimeout, Clock.Source);
        try
        {
            using var response = await client.SendAsync(request, timeout.Token).ConfigureAwait(false);
            var body = await response.Content.ReadAsStringAsync(timeout.Token).ConfigureAwait(false);
            return new UploadResponse("Finished", (int)response.StatusCode, body, Error: null);
        }
        catch (OperationCanceledException) when (timeout.IsCancellationRequested)
        {
            return new UploadResponse("TimedOut", Status: 0, Body: "", Error: null);
        }
        catch (Exception e)
        {
            return new UploadResponse("Error", Status: 0, Body: "", e.Message);
        }
    }

    private async Task SendAndReport(long uid, string url, Event anEvent, byte[] body, Action<long> onSuccess, Action<long> onFailure)
    {
        // Reads the client now, because another one may be installed before the task starts.
        var client = SharedHttp.Client;
        if (_pendingRequestCount == 0)
        {
            // A new batch begins, and its errors are logged even if an earlier batch had the same errors.
            _loggedErrors.Clear();
        }

        _pendingRequestCount++;
        var response = await Task.Run(() => SendRequest(client, url, body)).ConfigureAwait(true);
        _pendingRequestCount--;
        UploadHistory.Add(anEvent, response.ToString());
        if (response.IsAccepted)
        {
            SafeInvoker.Run(onSuccess, uid);
            return;
        }

        LogErrorOnce(response);
        if (response.HasStatus)
        {
            SafeInvoker.Run(() => OnRejected?.Invoke(uid));
        }

        SafeInvoker.Run(onFailure, uid);
    }

    private void LogErrorOnce(UploadResponse response)
    {
        var message = response switch
        {
            { HasStatus: true } =>
                "There was an error while sending event, event will be buffered in local storage. "
                + $"Code: {response.Status}, Details: {Truncate(response.Body)}",
            { Error: not null } => $"There was an error while sending event. State: {response.Outcome}, Message: {response.Error}",
            _ => $"There was an error while sending event. State: {response.Outcome}, No additional information.",
        };
        if (_loggedErrors.Add(message))
        {
            Logger.Warn(message);
        }
    }

    private static string Truncate(string body) => body[..Math.Min(body.Length, MaxLoggedBodyLength)];

    /// <summary>The analytics server's response, or the reason why there is none.</summary>
    /// <param name="Status">The HTTP status, or 0 if the analytics server did not respond.</param>
    private sealed record UploadResponse(string Outcome, int Status, string Body, string? Error)
    {
        public bool HasStatus => Status != 0;

        public bool IsAccepted => Status is (>= 200 and < 300) or 304 && Body == Accepted;

        public override string ToString() => HasStatus ? $"{Status} {Truncate(Body)}" : Error ?? Outcome;
    }
}
