using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using JsonResult = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using Parameters = System.Collections.Generic.Dictionary<string, object?>;
using TextResult = Quenza.Qdk.Services.Common.ServiceClientResult<string>;

namespace Quenza.Qdk.Services.Common;

/// <summary>Sends requests through another service client, for the same player but with different settings, such as another URL.</summary>
public class ServiceClientDecorator : ServiceClientBase
{
    private readonly ServiceClientBase _decoratedClient = null!;
    private readonly ServicesSettings? _settings;
    private bool _disposed;

    /// <param name="settings">The settings for requests that do not specify any, or null to use the other client's settings.</param>
    public ServiceClientDecorator(ServiceClientBase decoratedInstance, ServicesSettings? settings)
    {
        if (Preconditions.NotNull(decoratedInstance, "decoratedInstance"))
        {
            _decoratedClient = decoratedInstance;
            _settings = settings;
            _decoratedClient.SessionExpired += OnSessionExpired;
        }
    }

    public override event EventHandler? Ready
    {
        add => _decoratedClient.Ready += value;
        remove => _decoratedClient.Ready -= value;
    }

    public override event EventHandler? ReadyInternalAuth
    {
        add => _decoratedClient.ReadyInternalAuth += value;
        remove => _decoratedClient.ReadyInternalAuth -= value;
    }

    public override event EventHandler<AuthenticationFailedEventArgs>? AuthenticationFailed
    {
        add => _decoratedClient.AuthenticationFailed += value;
        remove => _decoratedClient.AuthenticationFailed -= value;
    }

    public override bool HasUserAuth => _decoratedClient.HasUserAuth;

    public override bool HasInternalAuth => _decoratedClient.HasInternalAuth;

    public override ServiceSession? Session => _decoratedClient.Session;

    public override ServicesSettings? Settings => _settings ?? _decoratedClient.Settings;

    public override Task<bool>? WaitForReady() => _decoratedClient.WaitForReady();

    public override Task<bool>? WaitForReadyInternalAuth() => _decoratedClient.WaitForReadyInternalAuth();

    public override void SetInternalAuth() => _decoratedClient.SetInternalAuth();

    public override void SetSession(ServiceSession? session) => _decoratedClient.SetSession(session);

    public override Task<Result<ServiceClientJwtError>> SetSessionFromJwt(string? jwt) => _decoratedClient.SetSessionFromJwt(jwt);

    public override void SetQvAppLoadId(long? id) => _decoratedClient.SetQvAppLoadId(id);

    public override Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestJson(uri, method, requestParams, overrideSettings ?? Settings);

    public override Task<JsonResult> RequestJson(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestJson(uri, method, requestParams, overrideSession, overrideSettings ?? Settings);

    public override Task<JsonResult> RequestJson(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        _decoratedClient.RequestJson(uri, method, requestParams, overrideSession, overrideSettings ?? Settings, headers);

    public override Task<JsonResult> RequestJsonWithString(
        string uri, WebMethod method, string? request, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestJsonWithString(uri, method, request, overrideSettings ?? Settings);

    public override Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestString(uri, method, requestParams, overrideSettings ?? Settings);

    public override Task<TextResult> RequestString(string uri, WebMethod method, string? request, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestString(uri, method, request, overrideSettings ?? Settings);

    public override Task<TextResult> RequestString(
        string uri, WebMethod method, string? request, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestString(uri, method, request, overrideSession, overrideSettings ?? Settings);

    public override Task<TextResult> RequestString(
        string uri,
        WebMethod method,
        string? request,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        _decoratedClient.RequestString(uri, method, request, overrideSession, overrideSettings ?? Settings, headers);

    public override Task<TextResult> RequestString(
        string uri, WebMethod method, Parameters? requestParams, ServiceSession? overrideSession, ServicesSettings? overrideSettings) =>
        _decoratedClient.RequestString(uri, method, requestParams, overrideSession, overrideSettings ?? Settings);

    public override Task<TextResult> RequestString(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers) =>
        _decoratedClient.RequestString(uri, method, requestParams, overrideSession, overrideSettings ?? Settings, headers);

    public override Task<TextResult> SimpleRequestString(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        Dictionary<string, string>? headers,
        ServicesSettings? overrideSettings) =>
        _decoratedClient.SimpleRequestString(uri, method, requestParams, headers, overrideSettings ?? Settings);

    public override Task<TextResult> SimpleRequestString(
        string uri,
        WebMethod method,
        string? jsonStr = "",
        Dictionary<string, string>? headers = null,
        ServicesSettings? overrideSettings = null) =>
        _decoratedClient.SimpleRequestString(uri, method, jsonStr, headers, overrideSettings ?? Settings);

    public override Task<JsonResult> SimpleRequestJson(
        string uri,
        WebMethod method,
        Parameters? requestParams,
        Dictionary<string, string>? headers,
        ServicesSettings? overrideSettings) =>
        _decoratedClient.SimpleRequestJson(uri, method, requestParams, headers, overrideSettings ?? Settings);

    protected override void Dispose(bool disposing)
    {
        if (!_disposed)
        {
            _disposed = true;
            if (disposing)
            {
                _decoratedClient.SessionExpired -= OnSessionExpired;
                _decoratedClient.Dispose();
            }
        }
    }

    private void OnSessionExpired(object? sender, EventArgs args) => RaiseSessionExpired();
}
