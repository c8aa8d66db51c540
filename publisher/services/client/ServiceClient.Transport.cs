using System.Text;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using SecretMask = Nexo.SecretMask;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Quenza.Qdk.Services.Common;

/// <content>Sends requests and converts the responses to results.</content>
public partial class ServiceClient
{
    public const string ResponseErrorMessage = "ERROR-MESSAGE";
    private const string ContentEncodingHeader = "Content-Encoding";
    private const int LargeTextLength = 32 * 1024;

    /// <summary>Returns the error message from the gateway's response headers, or an empty string.</summary>
    public static string GetResponseErrorMessage(IWebResponse? response) => response?.GetHeader(ResponseErrorMessage) ?? "";

    public static byte[] CompressPayload(byte[] raw)
    {
        using var compressed = new MemoryStream();
        using (var gzip = ServiceUtils.CreateGzipCompressionStream(compressed))
        {
            gzip.Write(raw);
        }

        return compressed.ToArray();
    }

    public override Task<TextResult> DoSimpleRequest(
        string uri, WebMethod method, string? jsonStr, Dictionary<string, string>? headers, ServicesSettings? overrideSettings)
    {
        var settings = overrideSettings ?? Settings;
        var requestId = Interlocked.Increment(ref _currentRequestId) - 1;
        if (method == WebMethod.Get || jsonStr == null)
        {
            return Send(requestId, uri, method, body: default, headers, settings);
        }

        if (jsonStr.Length < LargeTextLength)
        {
            return Send(requestId, uri, method, EncodeBody(jsonStr, settings), headers, settings);
        }

        // The caller may change the headers before the request is sent.
        var headersCopy = headers == null ? null : new Dictionary<string, string>(headers);
        return SendLargeText(requestId, uri, method, jsonStr, headersCopy, settings);
    }

    private static RequestBody EncodeBody(string text, ServicesSettings? settings)
    {
        var uncompressed = Encoding.UTF8.GetBytes(text);
        var minimumCompressionLength = settings?.MinimumCompressionLength ?? uint.MaxValue;
        if (uncompressed.Length < minimumCompressionLength)
        {
            return new RequestBody(uncompressed, IsCompressed: false);
        }

        var compressed = CompressPayload(uncompressed);
        var isSmaller = compressed.Length < uncompressed.Length;
        return isSmaller ? new RequestBody(compressed, IsCompressed: true) : new RequestBody(uncompressed, IsCompressed: false);
    }

    /// <summary>
    /// Encodes the text on a worker thread before sending it, because compressing a large text would delay the current frame.
    /// </summary>
    private async Task<TextResult> SendLargeText(
        int requestId, string uri, WebMethod method, string text, Dictionary<string, string>? headers, ServicesSettings? settings)
    {
        var body = await Task.Run(() => EncodeBody(text, settings)).ConfigureAwait(true);
        return await Send(requestId, uri, method, body, headers, settings).ConfigureAwait(true);
    }

    private Task<TextResult> Send(
        int requestId, string uri, WebMethod method, RequestBody body, Dictionary<string, string>? headers, ServicesSettings? settings)
    {
        var path = uri.StartsWith('/') ? uri[1..] : uri;
        var request = settings == null ? null : _webClient?.CreateRequest(method, settings.QuenzaServiceUrl + path, body.Bytes);
        if (request == null)
        {
            return Task.FromResult(new TextResult(
                TransportError.InternalError, request: null, response: null, "The web client can no longer send requests."));
        }

        SetHeaders(request, headers, settings!, body.IsCompressed);
        request.TimeoutExcludesPreparationTasks = settings!.TimeoutExcludesPreparationTasks;
        var sentRequest = new SentRequest(SecretMask.MaskUrl(path), requestId, request);

        // The log calls this function only if it writes the message.
        Func<string> getLogText = () => Json.Serialize(ServiceUtils.SanitizedLoggableData(request));
        Log<ServiceClient>.Info("Request #{2} - Service Call to {0}: {1}", sentRequest.Path, getLogText, sentRequest.Id);

        var resultSource = new TaskCompletionSource<TextResult>();
        request.Send().CallbackWithTimeout(
            (webTask, isTimedOut) => CompleteRequest(resultSource, sentRequest, webTask, isTimedOut),
            settings.ServiceTimeoutTimeSpan,
            settings.ThreadDispatcher);
        return resultSource.Task;
    }

    private void SetHeaders(
        WebRequestBase request, Dictionary<string, string>? callerHeaders, ServicesSettings settings, bool isCompressed)
    {
        var headers = request.Headers;
        if (request.Bytes != null)
        {
            headers["Content-Type"] = "application/json";
        }

        foreach (var (name, value) in callerHeaders ?? [])
        {
            headers[name] = value;
        }

        if (isCompressed)
        {
            if (headers.ContainsKey(ContentEncodingHeader))
            {
                Log<ServiceClient>.Warn("Overwriting the provided Content-Encoding headers with gzip.");
            }

            headers[ContentEncodingHeader] = "gzip";
        }

        headers.TryAdd("app-id", settings.QuenzaAppId ?? "");
        headers["client-id"] = StringUtil.ToStringInvariant((int)_deviceInfo.ClientId);
        if (QvAppLoadId is { } appLoadId)
        {
            headers["Qv-App-Load-Id"] = StringUtil.ToStringInvariant(appLoadId);
        }
    }

    private void CompleteRequest(
        TaskCompletionSource<TextResult> resultSource, SentRequest sentRequest, Task<WebResult> webTask, bool isTimedOut)
    {
        // While the game is paused, the timeout keeps running, but responses are delivered only when frames run again. If the response has
        // already been received, wait until it is delivered instead of reporting a timeout.
        if (isTimedOut && sentRequest.Request is { Progress: >= 1, HoldCompletion: false })
        {
            webTask.Callback((Task<WebResult> endedTask) => CompleteRequest(resultSource, sentRequest, endedTask, isTimedOut: false));
            return;
        }

        try
        {
            if (webTask.IsFaulted && !isTimedOut)
            {
                var exception = webTask.GetFirstException();
                Log<ServiceClient>.Info(
                    exception, "Response #{1} - Service Call to {0} resulted in an exception.", sentRequest.Path, sentRequest.Id);
                resultSource.TrySetException(exception);
                return;
            }

            resultSource.TrySetResult(CreateResult(sentRequest, webTask, isTimedOut));
        }
        catch (Exception e)
        {
            resultSource.TrySetException(e);
        }
    }

    private TextResult CreateResult(SentRequest sentRequest, Task<WebResult> webTask, bool isTimedOut)
    {
        if (isTimedOut)
        {
            Log<ServiceClient>.Info("Response #{1} - Service Call to {0} timed out.", sentRequest.Path, sentRequest.Id);
            return new TextResult(TransportError.Timeout, sentRequest.Request, response: null, isRetryable: true);
        }

        if (webTask.IsCanceled)
        {
            Log<ServiceClient>.Info("Response #{1} - Service Call to {0} was canceled.", sentRequest.Path, sentRequest.Id);
            return new TextResult(TransportError.Unknown, sentRequest.Request, response: null, "Web request canceled.");
        }

        var result = webTask.Result;
        var response = result.Response;

        // The log calls this function only if it writes the message.
        Func<string> getLogText = () => Json.Serialize(ServiceUtils.SanitizedLoggableData(response));
        Log<ServiceClient>.Info("Response #{2} - Service Call to {0} completed: {1}", sentRequest.Path, getLogText, sentRequest.Id);

        if (result.IsSuccessful && (response?.Text != null || _settings!.AllowNullHttpResponses))
        {
            Log<ServiceClient>.Trace("Response succeeded!");
            return new TextResult(response?.Text, sentRequest.Request, response);
        }

        Log<ServiceClient>.Trace("Response failed!");
        var message = result.IsSuccessful
            ? "Response text is null, which is not allowed by ServicesSettings."
            : "Web request error.";
        return new TextResult(TransportError.InternalError, sentRequest.Request, response, message, result.ErrorInfo, result.IsRetryable);
    }

    private readonly record struct RequestBody(byte[]? Bytes, bool IsCompressed);

    /// <summary>A request that has been sent but has not ended yet.</summary>
    private readonly record struct SentRequest(string Path, int Id, WebRequestBase Request);
}
