using System.Text;
using Newtonsoft.Json.Linq;
using Nexo;

namespace Quenza.Nexo.IAP;

/// <content>Requests, and their repetition while the server or the network fails.</content>
public partial class IapService
{
    private const string CONTENT_TYPE_JSON = "application/json";
    private const string JwtPrefix = "JWT.";

    private CancellationTokenSource _pending = new();

    /// <summary>Whether a token says by itself to which app and network it belongs.</summary>
    internal static bool IsJwt(string? token) => token?.StartsWith(JwtPrefix, StringComparison.InvariantCultureIgnoreCase) == true;

    private static async Task<string> ReadAndCheck(HttpResponseMessage response)
    {
        var body = await response.Content.ReadAsStringAsync();
        if (body.Length == 0 && response.Content.Headers.ContentLength is null or 0 && response.Content.Headers.ContentType == null)
        {
            body = "{}";
        }

        return RecordJson.Read<JToken>(body) == null ? throw new FormatException("The server has answered nothing.") : body;
    }

    private void CancelPendingRequests()
    {
        Dispose();
        _pending = new CancellationTokenSource();
    }

    private async Task<string> SendRequestAndParseResponseWithLogging(HttpMethod method, string address, object? body)
    {
        using var response = await SendAndLogRequestWithRetries(method, address, body);
        var text = await ReadAndCheck(response);
        response.EnsureSuccessStatusCode();
        return text;
    }

    /// <summary>
    /// Repeats a request that meets a broken server or network, later each time. One that has run out of time is not repeated. What the
    /// server has said at last counts more than an error after it.
    /// </summary>
    private async Task<HttpResponseMessage> SendAndLogRequestWithRetries(HttpMethod method, string address, object? body)
    {
        var (content, settings, end) = (body == null ? null : RecordJson.Write(body), _params, _pending.Token);
        var delay = settings.InitialRetryDelay < settings.MaxRetryDelay ? settings.InitialRetryDelay : settings.MaxRetryDelay;
        HttpResponseMessage? kept = null;
        for (var retries = 0; ; retries++)
        {
            try
            {
                var response = await Send(CreateHttpRequestMessage(method, address, content), settings.NetworkTimeout, end);
                kept?.Dispose();
                kept = response;
                if ((int)response.StatusCode is < 500 or > 599)
                {
                    return response;
                }
            }
            catch (HttpRequestException) when (retries < settings.MaxRetries)
            {
                // The next attempt may find the way.
            }
            catch (Exception) when (kept != null)
            {
                return kept;
            }

            if (retries >= settings.MaxRetries)
            {
                return kept!;
            }

            LogAsChunks(MessageKind.Log, $"Call to {address} failed, retrying in {delay.TotalMilliseconds}ms");
            await Task.Delay(delay, Clock.Source, end);
            delay = TimeSpan.FromTicks((long)Math.Min(delay.Ticks * settings.RetryDelayMultiplier, settings.MaxRetryDelay.Ticks));
        }
    }

    /// <summary>The whole exchange has to fit into the time-out, which follows the engine's clock.</summary>
    private static async Task<HttpResponseMessage> Send(HttpRequestMessage request, TimeSpan timeout, CancellationToken pending)
    {
        using var late = new CancellationTokenSource(timeout, Clock.Source);
        using var end = CancellationTokenSource.CreateLinkedTokenSource(late.Token, pending);
        using (request)
        {
            return await WebDoor.Client.SendAsync(request, end.Token);
        }
    }

    private HttpRequestMessage CreateHttpRequestMessage(HttpMethod method, string uri, string? content)
    {
        var request = new HttpRequestMessage(method, uri);
        request.Headers.TryAddWithoutValidation("authorization", _params.Token);
        if (!IsJwt(_params.Token))
        {
            request.Headers.TryAddWithoutValidation("Network-Id", $"{_params.NetworkId}");
            request.Headers.TryAddWithoutValidation("App-Id", _params.AppId);
        }

        if (content != null)
        {
            request.Content = new StringContent(content, Encoding.UTF8, CONTENT_TYPE_JSON);
        }

        return request;
    }
}
