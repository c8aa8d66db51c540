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

    /// <summary>Reports an invalid request without sending it.</summary>
    public void Refuse(string message) => Fail(HttpError.InvalidRequest, message, message, null);

    /// <param name="onGood">Called before the success handler if the response can be cached.</param>
    public void Complete(ResponseData answer, Action? onGood = null)
    {
        if (answer.ErrorType != HttpError.None)
        {
            Fail(answer.ErrorType, answer.ErrorMessage, answer.Body, answer.StatusCode);
        }
        else if (!request.AcceptResponse(answer, out var error, out var message))
        {
            Fail(error, message, answer.Body, answer.StatusCode);
        }
        else
        {
            Read(answer, onGood);
        }
    }

    private void Read(ResponseData answer, Action? onGood)
    {
        var response = new TRes { StatusCode = answer.StatusCode, Headers = answer.Headers };
        response.SetRequest(request);
        response.SetRawResponse(answer.RawBody);
        if (!response.PopulateFromJson(answer.Body))
        {
            RefuseAnswer($"Response could not be deserialized. Data='{RestUtils.Masked(answer.Body)}'", answer.StatusCode);
            return;
        }

        lifecycle?.OnReceiveResponse(response);
        if (!response.Validate(out var fault))
        {
            RefuseAnswer($"Response could not be validated. Message='{fault}'", answer.StatusCode);
        }
        else if (lifecycle?.ValidateResponse(response, out fault) == false)
        {
            RefuseAnswer($"Response could not be validated trough the Lifecycle. Message='{fault}'", answer.StatusCode);
        }
        else if (!response.Validate(out fault))
        {
            // The life-cycle may change what it sees.
            Fail(HttpError.InvalidResponse, $"Response could not be validated. Message='{fault}'", answer.Body, response.ResponseCode);
        }
        else
        {
            if (response.IsLasting)
            {
                onGood?.Invoke();
            }

            onSuccess?.Invoke(response, answer.Body ?? "");
        }
    }

    private void RefuseAnswer(string message, long statusCode) => Fail(HttpError.InvalidResponse, message, message, statusCode);

    private void Fail(HttpError error, string? message, string? text, long? statusCode) => onError?.Invoke(
        URApiUtils.ParseErrorResponse(request, error, message) ?? URApiUtils.CreateGenericResponseParseError(request), text, statusCode);
}
