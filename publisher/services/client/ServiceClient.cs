using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Sends the requests of all services, and detects when the player's session has expired.</summary>
public partial class ServiceClient : ServiceClientCommon
{
    public const string QisAccountNotFound = "qis.account.accountNotFound";
    private const int ForbiddenStatus = 403;

    private readonly DeviceInfoBase _deviceInfo;
    private readonly WebClientBase? _webClient;
    private readonly ServicesSettings? _settings;
    private int _currentRequestId;
    private volatile int _loginCount;
    private bool _isSessionValid;

    /// <summary>Creates the client. If the web client or the settings are null, logs an error, and every request fails.</summary>
    public ServiceClient(WebClientBase webClient, ServicesSettings settings, DeviceInfoBase deviceInfo)
    {
        _deviceInfo = deviceInfo;

        // The & operator evaluates both conditions, so that each violation is logged.
        if (Preconditions.NotNull(webClient, "webClient") & Preconditions.NotNull(settings, "settings"))
        {
            _webClient = webClient;
            _settings = settings;
        }

        Ready += OnReady;
    }

    public override ServicesSettings? Settings => Preconditions.False(IsDisposed, "disposed") ? _settings : null;

    public override Task<ServiceClientResult<string>> DoRequest(
        string uri,
        WebMethod method,
        string? jsonStr,
        ServiceSession? overrideSession,
        ServicesSettings? overrideSettings,
        Dictionary<string, string>? headers)
    {
        // Read the number before the session, because the player may sign in while another thread executes this method.
        var loginCount = _loginCount;

        // Copy the headers, because the caller may reuse them after the player has signed out. They must not contain the old token.
        var allHeaders = headers == null ? [] : new Dictionary<string, string>(headers);
        allHeaders["app-id"] = (overrideSettings ?? Settings)?.QuenzaAppId ?? "";

        if (IsInternalAuth)
        {
            allHeaders["auth-type"] = "app";
        }
        else
        {
            var session = overrideSession ?? Session;
            if (session is { HasToken: true })
            {
                allHeaders["Authorization"] = $"token {session.Token}";
                allHeaders["network-id"] = StringUtil.ToStringInvariant((int)session.Snid);
            }
        }

        return DoSimpleRequest(uri, method, jsonStr, allHeaders, overrideSettings).CallbackOrForwardErrors(endedTask =>
        {
            // The response to an earlier request may concern the previous session.
            var usesCurrentSession = overrideSession == null && loginCount == _loginCount;
            if (usesCurrentSession)
            {
                ReportExpiredSession(endedTask.Result.Response);
            }

            return endedTask.Result;
        });
    }

    protected override void Dispose(bool disposing)
    {
        Ready -= OnReady;
        base.Dispose(disposing);
    }

    private static bool IsSessionExpired(ZavError error, string message) =>
        error is ZavError.AuthExpired or ZavError.AuthInvalidated or ZavError.NetworkTokenInvalid
        || (error == ZavError.AuthException && message.Equals(QisAccountNotFound, StringComparison.OrdinalIgnoreCase));

    private void OnReady(object? sender, EventArgs args)
    {
        _isSessionValid = true;
        _loginCount++;
    }

    private void ReportExpiredSession(IWebResponse? response)
    {
        if (!_isSessionValid || response?.Status != ForbiddenStatus)
        {
            return;
        }

        var error = ZavErrorUtils.GetZavError(response);
        var message = GetResponseErrorMessage(response);
        if (IsSessionExpired(error, message))
        {
            _isSessionValid = false;
            RaiseSessionExpired();
            RaiseAuthenticationFailed(error, message);
        }
    }
}
