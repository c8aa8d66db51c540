using Newtonsoft.Json;
using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>Sends JSON requests to one of the studio's backends. Accepts only responses with a valid signature.</summary>
/// <remarks>Each request calls exactly one of its two handlers, on the main thread in a later frame.</remarks>
public abstract class AbstractApiAdapter
{
    private const float DefaultTimeout = 15;

    protected AbstractApiAdapter(RestAdapterData adapterData)
    {
        this.adapterData = adapterData;
        logger = Logger.Factory.Create(GetType());
        if (adapterData.DisableResponseValidation)
        {
            logger.Error("disableResponseValidationForAdapterFlag flag is SET so adapter will skip response validation...");
        }
    }

    protected Logger logger { get; }

    protected RestAdapterData adapterData { get; }

    /// <summary>The adapter that sends the requests. The default adapter has a timeout of 15 seconds.</summary>
    protected IHttpAdapter httpAdapter { get; init; } = new NexoWebRequestHttpAdapter(new CoroutineController(), DefaultTimeout);

    protected void Post<TRequest, TResponse>(
        TRequest request,
        string path,
        RestConsts.InternalSuccessHandler<TResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false,
        IReadOnlyDictionary<string, string>? headers = null)
        where TResponse : RestBaseResponse =>
        SendRequest(
            "POST",
            path,
            request,
            (url, body, callback) => httpAdapter.Post(url, body, callback, includeHttpHeadersInCallback: headers != null, headers),
            successHandler,
            errorHandler,
            skipValidation);

    protected void Put<TRequest, TResponse>(
        TRequest request,
        string path,
        RestConsts.InternalSuccessHandler<TResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false)
        where TResponse : RestBaseResponse =>
        SendRequest(
            "PUT",
            path,
            request,
            (url, body, callback) => httpAdapter.Put(url, body, callback),
            successHandler,
            errorHandler,
            skipValidation);

    protected void Get<TResponse>(
        string path,
        IReadOnlyDictionary<string, string> parameters,
        RestConsts.InternalSuccessHandler<TResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false)
        where TResponse : RestBaseResponse =>
        SendRequest<TResponse>(
            "GET",
            path,
            request: null,
            (url, _, callback) => httpAdapter.Get(url.AppendQueryParams(parameters), callback),
            successHandler,
            errorHandler,
            skipValidation);

    private void SendRequest<TResponse>(
        string method,
        string path,
        object? request,
        Action<string, string, HttpResponseHandler> send,
        RestConsts.InternalSuccessHandler<TResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation)
        where TResponse : RestBaseResponse
    {
        if (string.IsNullOrEmpty(path))
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.RestApiInvalidPathError, GetType());
        }

        var url = adapterData.ApiUrl + path;
        var body = request == null ? "" : JsonConvert.SerializeObject(request);
        LogRequest(method, url, body);
        try
        {
            send(url, body, responseData => ProcessResponse(url, responseData, successHandler, errorHandler, skipValidation));
        }
        catch (Exception e)
        {
            errorHandler(RestUtils.CreateGenericResponseParseError($"Exception: {e.Message}"));
        }
    }

    private void ProcessResponse<TResponse>(
        string url,
        ResponseData responseData,
        RestConsts.InternalSuccessHandler<TResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation)
        where TResponse : RestBaseResponse
    {
        LogResponse(url, responseData);
        if (responseData.ErrorType != HttpError.None)
        {
            errorHandler(RestUtils.ParseErrorResponse(responseData.ErrorMessage, responseData.ErrorType, responseData.Body)!);
            return;
        }

        var response = responseData.Body.Deserialize<TResponse>();
        if (response == null)
        {
            const string DeserializationError = "Deserialization has been failed with an exception";
            errorHandler(RestUtils.ParseErrorResponse(DeserializationError, HttpError.Network, responseData.Body)!);
            return;
        }

        response.rawResponse = responseData.Body;
        if (!ValidateApiSuccessResponse(response, skipValidation))
        {
            errorHandler(RestUtils.CreateGenericResponseParseError("response validation has failed"));
            return;
        }

        if (string.IsNullOrEmpty(response.status))
        {
            response.status = RestConsts.PayloadKeyResponseStatusSuccess;
        }

        successHandler(response);
    }

    private bool ValidateApiSuccessResponse(RestBaseResponse response, bool skipValidation)
    {
        if (!adapterData.DisableResponseValidation && !skipValidation)
        {
            return RestAdapterHelper.ValidateApiResponse(response, adapterData.SharedSecretKey, logger);
        }

        logger.Debug(
            "Response validation disabled: DisableResponseValidation: {0}, skipValidation: {1}",
            adapterData.DisableResponseValidation,
            skipValidation);
        return true;
    }

    private void LogRequest(string method, string url, string body)
    {
        if (logger.IsLoggable(LogLevel.Info))
        {
            logger.Info(
                $"Calling service {adapterData.ServiceModuleName} url '{url}'"
                + $"\n\t-- URL          : {url}"
                + $"\n\t-- HTTP Method  : {method}"
                + $"\n\t-- RequestData  : {RestUtils.MaskSecrets(body)}"
                + $"\n\t-- SDKVersion   : {adapterData.SdkVersion}");
        }
    }

    private void LogResponse(string url, ResponseData responseData)
    {
        if (logger.IsLoggable(LogLevel.Info))
        {
            logger.Info(
                $"Response received from service {adapterData.ServiceModuleName} url '{url}'"
                + $"\n\t-- URL          : {url}"
                + $"\n\t-- ResponseData : {RestUtils.MaskSecrets(responseData.Body)}"
                + $"\n\t-- HTTPError    : {responseData.ErrorType}"
                + $"\n\t-- ErrorPayload : {responseData.ErrorMessage}");
        }
    }
}
