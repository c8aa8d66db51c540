using Quenza.Core.Net;
using Quenza.Core.Util;
using JsonResult = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Quenza.Qdk.Services.Common;

/// <content>
/// Request variants. The body is JSON text, or a dictionary that is converted to JSON. The response is a JSON object or text. Methods
/// whose names start with "Simple" send no session and do not detect expired sessions.
/// </content>
public abstract partial class ServiceClientBase
{
    public virtual Task<JsonResult> RequestJson(string uri, WebMethod method) => RequestJson(uri, method, null, Settings);

    public virtual Task<JsonResult> RequestJson(string uri, WebMethod method, Parameters? requestParams) =>
        RequestJson(uri, method, requestParams, Settings);

    public abstract Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServicesSettings? overrideSettings);

    public virtual Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession) =>
        RequestJson(uri, method, requestParams, overrideSession, Settings);

    public abstract Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession, ServicesSettings? overrideSettings);

    public abstract Task<JsonResult> RequestJson(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers);

    public virtual Task<JsonResult> RequestJsonWithString(string uri, WebMethod method, string? request) =>
        RequestJsonWithString(uri, method, request, Settings);

    public abstract Task<JsonResult> RequestJsonWithString(
        string uri, WebMethod method, string? request, ServicesSettings? overrideSettings);

    public virtual Task<TextResult> RequestString(string uri, WebMethod method, Parameters? requestParams) =>
        RequestString(uri, method, requestParams, Settings);

    public abstract Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServicesSettings? overrideSettings);

    public virtual Task<TextResult> RequestString(string uri, WebMethod method) => RequestString(uri, method, (string?)null, Settings);

    public virtual Task<TextResult> RequestString(string uri, WebMethod method, string? request) =>
        RequestString(uri, method, request, Settings);

    public abstract Task<TextResult> RequestString(string uri, WebMethod method, string? request, ServicesSettings? overrideSettings);

    public virtual Task<TextResult> RequestString(
        string uri, WebMethod method, string? request, ServiceSession? overrideSession, ServicesSettings? overrideSettings)
    {
        const string message = "RequestString with overrideSession, defined in the base class for backwards compatibility, "
            + "is not truly implemented in the base class";
        return Task.FromResult(new TextResult(new ErrorInfo<WebErrorInfo<TransportError>>(null!, message), request: null, response: null));
    }

    public abstract Task<TextResult> RequestString(
        string uri,
        WebMethod method,
        string? request,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers);

    public virtual Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession) =>
        RequestString(uri, method, requestParams, overrideSession, Settings);

    public abstract Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession, ServicesSettings? overrideSettings);

    public abstract Task<TextResult> RequestString(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers);

    public virtual Task<TextResult> SimpleRequestString(
        string uri, WebMethod method, Parameters? requestParams, Dictionary<string, string>? headers) =>
        SimpleRequestString(uri, method, requestParams, headers, Settings);

    public abstract Task<TextResult> SimpleRequestString(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        Dictionary<string, string>? headers,
        ServicesSettings? overrideSettings);

    public virtual Task<TextResult> SimpleRequestString(
        string uri,
        WebMethod method,
        string? jsonStr = "",
        Dictionary<string, string>? headers = null,
        ServicesSettings? overrideSettings = null) =>
        Task.FromResult(new TextResult(TransportError.Unknown, request: null, response: null, "Calling an unimplemented virtual method."));

    public virtual Task<JsonResult> SimpleRequestJson(
        string uri, WebMethod method, Parameters? requestParams, Dictionary<string, string>? headers) =>
        SimpleRequestJson(uri, method, requestParams, headers, Settings);

    public abstract Task<JsonResult> SimpleRequestJson(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        Dictionary<string, string>? headers,
        ServicesSettings? overrideSettings);
}
