using System.Diagnostics.CodeAnalysis;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using JsonResult = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Quenza.Qdk.Services.Common;

/// <content>Implements all request variants using two methods provided by the derived class.</content>
public abstract partial class ServiceClientCommon
{
    private const string DisposedMessage = "Service Client is disposed";
    private const string DisposedOrUriMissingMessage = "Service Client is disposed or uri is null";

    /// <summary>
    /// Sends a request on behalf of a player or the application. The body is JSON, or empty if <paramref name="jsonStr"/> is null.
    /// </summary>
    public abstract Task<TextResult> DoRequest(
        string uri,
        WebMethod method,
        string? jsonStr,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers);

    /// <summary>Sends an unauthenticated request. The body is JSON, or empty if <paramref name="jsonStr"/> is null.</summary>
    public abstract Task<TextResult> DoSimpleRequest(
        string uri, WebMethod method, string? jsonStr, Dictionary<string, string>? headers, ServicesSettings? overrideSettings);

    public Task<TextResult> DoRequest(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        TrySerialize(requestParams, out var json, out var failure)
            ? DoRequest(uri, method, json, overrideSession, overrideSettings, headers)
            : failure;

    public override Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServicesSettings? overrideSettings) =>
        RequestJson(uri, method, requestParams, overrideSession: null, overrideSettings);

    public override Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
        ConvertToJson(RequestString(uri, method, requestParams, overrideSession, overrideSettings));

    public override Task<JsonResult> RequestJson(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        ConvertToJson(RequestString(uri, method, requestParams, overrideSession, overrideSettings, headers));

    public override Task<JsonResult> RequestJsonWithString(
        string uri, WebMethod method, string? request, ServicesSettings? overrideSettings) =>
        IsUsable() ? ConvertToJson(RequestString(uri, method, request, overrideSettings)) : CreateFailedResult<Parameters>(DisposedMessage);

    public override Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServicesSettings? overrideSettings) =>
        RequestString(uri, method, requestParams, overrideSession: null, overrideSettings);

    public override Task<TextResult> RequestString(string uri, WebMethod method, string? request, ServicesSettings? overrideSettings) =>
        RequestString(uri, method, request, overrideSession: null, overrideSettings);

    public override Task<TextResult> RequestString(
        string uri, WebMethod method, string? request, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
        CanSend(uri)
            ? DoRequest(uri, method, request, overrideSession, overrideSettings, headers: null)
            : CreateFailedResult<string>(DisposedOrUriMissingMessage);

    public override Task<TextResult> RequestString(
        string uri,
        WebMethod method,
        string? request,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        CanSend(uri, DisposedMessage, "Uri is null")
            ? DoRequest(uri, method, request, overrideSession, overrideSettings, headers)
            : CreateFailedResult<string>(DisposedOrUriMissingMessage);

    public override Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
        CanSend(uri)
            ? DoRequest(uri, method, requestParams, overrideSession, overrideSettings, headers: null)
            : CreateFailedResult<string>(DisposedOrUriMissingMessage);

    public override Task<TextResult> RequestString(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        CanSend(uri, DisposedMessage, "Uri is null")
            ? DoRequest(uri, method, requestParams, overrideSession, overrideSettings, headers)
            : CreateFailedResult<string>(DisposedOrUriMissingMessage);

    public override Task<TextResult> SimpleRequestString(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        Dictionary<string, string>? headers,
        ServicesSettings? overrideSettings)
    {
        if (!CanSend(uri))
        {
            return CreateFailedResult<string>(DisposedOrUriMissingMessage);
        }

        return TrySerialize(requestParams, out var json, out var failure)
            ? DoSimpleRequest(uri, method, json, headers, overrideSettings)
            : failure;
    }

    public override Task<TextResult> SimpleRequestString(
        string uri,
        WebMethod method,
        string? jsonStr = "",
        Dictionary<string, string>? headers = null,
        ServicesSettings? overrideSettings = null) =>
        CanSend(uri)
            ? DoSimpleRequest(uri, method, jsonStr, headers, overrideSettings)
            : CreateFailedResult<string>(DisposedOrUriMissingMessage);

    public override Task<JsonResult> SimpleRequestJson(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        Dictionary<string, string>? headers,
        ServicesSettings? overrideSettings) =>
        IsUsable()
            ? ConvertToJson(SimpleRequestString(uri, method, requestParams, headers, overrideSettings))
            : CreateFailedResult<Parameters>(DisposedMessage);

    private static Task<ServiceClientResult<T>> CreateFailedResult<T>(string message) =>
        Task.FromResult(new ServiceClientResult<T>(TransportError.PreconditionFailed, request: null, response: null, message));

    private static bool TrySerialize(
        Parameters? requestParams, out string? json, [NotNullWhen(false)] out Task<TextResult>? failure)
    {
        json = null;
        failure = null;
        try
        {
            json = requestParams == null ? null : Json.Serialize(requestParams);
            return true;
        }
        catch (Exception e)
        {
            Log<ServiceClientCommon>.Error(e, "Request param serialization error");
            failure = Task.FromResult(new TextResult(TransportError.CouldNotSerializeRequest, request: null, response: null));
            return false;
        }
    }

    private static Task<JsonResult> ConvertToJson(Task<TextResult> textTask) => textTask.CallbackOrForwardErrors(static endedTask =>
    {
        var textResult = endedTask.Result;
        if (!textResult.IsSuccessful)
        {
            return new JsonResult(textResult.ErrorInfo, textResult.Request, textResult.Response, textResult.IsRetryable);
        }

        if (Json.Deserialize(textResult.ResponseValue) is not Parameters json)
        {
            return new JsonResult(TransportError.CouldNotDeserializeResponse, textResult.Request, textResult.Response);
        }

        return new JsonResult(json, textResult.Request, textResult.Response);
    });

    private bool CanSend(string? uri, string disposedMessage = "disposed", string uriMessage = "uri") =>
        Preconditions.False(IsDisposed, disposedMessage) & Preconditions.NotNull(uri, uriMessage);
}
