/*
 * Carries one request from its raw response to one of its two handlers. HandleResponse rules out
 * HTTP errors and responses that the request does not accept, then DeserializeResponse builds the
 * typed response and runs it through its own validation, the lifecycle handler and its own
 * validation again. The first check that fails ends the path in ReportError, and the later steps
 * are skipped. Either handler may be null; the result is then dropped.
 */
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Utils;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>A request with the handlers for its response.</summary>
internal sealed class URApiCall<TRes>(
    URBaseRequest request, URApiHandlers.OnSuccess<TRes>? onSuccess, URApiHandlers.OnError? onError, IURApiLifecycle? lifecycle)
    where TRes : URBaseResponse, new()
{
    public URBaseRequest Request => request;

    public IURApiLifecycle? Lifecycle => lifecycle;

    /// <summary>Reports an invalid request to its error handler, without sending the request.</summary>
    public void ReportInvalidRequest(string message) => ReportError(HttpError.InvalidRequest, message, message, null);

    /// <param name="onCacheable">Called before the success handler if the response can be cached.</param>
    public void HandleResponse(ResponseData responseData, Action? onCacheable = null)
    {
        if (responseData.ErrorType != HttpError.None)
        {
            ReportError(responseData.ErrorType, responseData.ErrorMessage, responseData.Body, responseData.StatusCode);
        }
        else if (!request.AcceptResponse(responseData, out var error, out var message))
        {
            ReportError(error, message, responseData.Body, responseData.StatusCode);
        }
        else
        {
            DeserializeResponse(responseData, onCacheable);
        }
    }

    private void DeserializeResponse(ResponseData responseData, Action? onCacheable)
    {
        // Status, headers, request and raw bytes are set before the JSON is read, so
        // PopulateFromJson and Validate can already use them.
        var response = new TRes { StatusCode = responseData.StatusCode, Headers = responseData.Headers };
        response.SetRequest(request);
        response.SetRawResponse(responseData.RawBody);
        if (!response.PopulateFromJson(responseData.Body))
        {
            // The message goes to the error handler twice, as error message and as response text,
            // so the body is masked before it is put in.
            var loggableBody = RestUtils.MaskSecrets(responseData.Body);
            ReportInvalidResponse($"Response could not be deserialized. Data='{loggableBody}'", responseData.StatusCode);
            return;
        }

        lifecycle?.OnReceiveResponse(response);
        if (!response.Validate(out var error))
        {
            ReportInvalidResponse($"Response could not be validated. Message='{error}'", responseData.StatusCode);
            return;
        }

        // Without a lifecycle handler the left side is null, which is not equal to false, so the
        // check counts as passed.
        if (lifecycle?.ValidateResponse(response, out error) == false)
        {
            ReportInvalidResponse($"Response could not be validated trough the Lifecycle. Message='{error}'", responseData.StatusCode);
            return;
        }

        // Validated again, because the lifecycle handler may have changed the response. Unlike the errors above, this one contains the body
        // of the response, and the code from the body instead of the HTTP status.
        if (!response.Validate(out error))
        {
            var message = $"Response could not be validated. Message='{error}'";
            ReportError(HttpError.InvalidResponse, message, responseData.Body, response.ResponseCode);
            return;
        }

        if (response.IsCacheable)
        {
            // Stored before the success handler runs, so if that handler sends the same request
            // again, it already finds the response in the cache. The callback is null for
            // responses that came from the cache and for requests without caching.
            onCacheable?.Invoke();
        }

        onSuccess?.Invoke(response, responseData.Body ?? "");
    }

    private void ReportInvalidResponse(string message, long statusCode) =>
        ReportError(HttpError.InvalidResponse, message, message, statusCode);

    private void ReportError(HttpError error, string? message, string? responseText, long? statusCode)
    {
        // The generic error is used when ParseErrorResponse returns null, so the handler gets an
        // error object either way.
        var response = URApiUtils.ParseErrorResponse(request, error, message) ?? URApiUtils.CreateGenericResponseParseError(request);
        onError?.Invoke(response, responseText, statusCode);
    }
}
