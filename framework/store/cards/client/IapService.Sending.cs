using System.Text;
using Newtonsoft.Json.Linq;
using Nexo;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <content>Sends requests, and repeats them after server and network errors.</content>
public partial class IapService
{
    private const string CONTENT_TYPE_JSON = "application/json";
    private const string JwtPrefix = "JWT.";

    private CancellationTokenSource _cancellation = new();

    /// <summary>Returns whether the token is a JWT. Other tokens must be sent together with the app ID and the network ID.</summary>
    internal static bool IsJwt(string? token) => token?.StartsWith(JwtPrefix, StringComparison.InvariantCultureIgnoreCase) == true;

    /// <summary>Returns the JSON of a response. A response without content counts as an empty object.</summary>
    private static async Task<string> ReadJson(HttpResponseMessage response)
    {
        var body = await response.Content.ReadAsStringAsync();
        var headers = response.Content.Headers;
        var isEmpty = body.Length == 0 && (headers.ContentLength ?? 0) == 0;
        if (isEmpty && headers.ContentType == null)
        {
            body = "{}";
        }

        if (RecordJson.Read<JToken>(body) == null)
        {
            throw new FormatException("The response contains no JSON value.");
        }

        return body;
    }

    private void CancelPendingRequests()
    {
        Dispose();
        _cancellation = new CancellationTokenSource();
    }

    private async Task<string> SendRequestAndParseResponseWithLogging(HttpMethod method, string url, object? body)
    {
        using var response = await SendAndLogRequestWithRetries(method, url, body);
        var json = await ReadJson(response);
        response.EnsureSuccessStatusCode();
        return json;
    }

    /// <summary>Sends a request, and retries it with increasing delays after server and network errors, but not after a timeout.</summary>
    /// <remarks>If the last attempt throws, returns the server's latest response, if there is one.</remarks>
    private async Task<HttpResponseMessage> SendAndLogRequestWithRetries(HttpMethod method, string url, object? body)
    {
        var content = body == null ? null : RecordJson.Write(body);

        // The settings can be replaced while this method waits.
        var settings = _settings;
        var cancellationToken = _cancellation.Token;
        var delay = settings.InitialRetryDelay < settings.MaxRetryDelay ? settings.InitialRetryDelay : settings.MaxRetryDelay;
        HttpResponseMessage? lastResponse = null;
        for (var retryCount = 0; ; retryCount++)
        {
            var isLastAttempt = retryCount >= settings.MaxRetries;
            try
            {
                var response = await Send(
                    CreateHttpRequestMessage(settings, method, url, content), settings.NetworkTimeout, cancellationToken);
                lastResponse?.Dispose();
                lastResponse = response;
                var isServerError = (int)response.StatusCode is >= 500 and <= 599;
                if (!isServerError || isLastAttempt)
                {
                    return response;
                }
            }
            catch (HttpRequestException) when (!isLastAttempt)
            {
                // The loop tries again.
            }
            catch (Exception) when (lastResponse != null)
            {
                return lastResponse;
            }

            LogAsChunks(MessageKind.Log, $"Call to {url} failed, retrying in {delay.TotalMilliseconds}ms");
            await Task.Delay(delay, Clock.Source, cancellationToken);
            var nextDelayTicks = Math.Min(delay.Ticks * settings.RetryDelayMultiplier, settings.MaxRetryDelay.Ticks);
            delay = TimeSpan.FromTicks((long)nextDelayTicks);
        }
    }

    /// <summary>Sends a request. The timeout covers both the request and the response, and uses the engine's clock.</summary>
    private static async Task<HttpResponseMessage> Send(HttpRequestMessage request, TimeSpan timeout, CancellationToken cancellationToken)
    {
        using var timeoutSource = new CancellationTokenSource(timeout, Clock.Source);
        using var linkedSource = CancellationTokenSource.CreateLinkedTokenSource(timeoutSource.Token, cancellationToken);
        using (request)
        {
            return await SharedHttp.Client.SendAsync(request, linkedSource.Token);
        }
    }

    private static HttpRequestMessage CreateHttpRequestMessage(
        StripeConfigurationParams settings, HttpMethod method, string uri, string? content)
    {
        var request = new HttpRequestMessage(method, uri);
        request.Headers.TryAddWithoutValidation("authorization", settings.Token);

        // A JWT needs no additional IDs.
        if (!IsJwt(settings.Token))
        {
            request.Headers.TryAddWithoutValidation("Network-Id", $"{settings.NetworkId}");
            request.Headers.TryAddWithoutValidation("App-Id", settings.AppId);
        }

        if (content != null)
        {
            request.Content = new StringContent(content, Encoding.UTF8, CONTENT_TYPE_JSON);
        }

        return request;
    }
}
