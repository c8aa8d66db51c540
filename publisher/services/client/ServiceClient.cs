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
    private const int Forbidden = 403;

    private readonly DeviceInfoBase _deviceInfo;
    private readonly WebClientBase? _webClient;
    private readonly ServicesSettings? _settings;
    private int _currentRequestId;
    private int _sessionRestoredRequestId = -1;
    private bool _isSessionValid;

    public ServiceClient(WebClientBase webClient, ServicesSettings settings, DeviceInfoBase deviceInfo)
    {
        _deviceInfo = deviceInfo;
        if (Preconditions.NotNull(webClient, "webClient") & Preconditions.NotNull(settings, "settings"))
        {
            (_webClient, _settings) = (webClient, settings);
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
        // A copy: a caller's map that is used again after a logout must not carry the last player's token.
        var all = headers == null ? [] : new Dictionary<string, string>(headers);
        all["app-id"] = (overrideSettings ?? Settings)?.QuenzaAppId ?? "";
        if (IsInternalAuth)
        {
            all["auth-type"] = "app";
        }
        else if ((overrideSession ?? Session) is { HasToken: true } session)
        {
            all["Authorization"] = $"token {session.Token}";
            all["network-id"] = StringUtil.ToStringInvariant((int)session.Snid);
        }

        var requestId = _currentRequestId;
        return DoSimpleRequest(uri, method, jsonStr, all, overrideSettings).CallbackOrForwardErrors(answered =>
        {
            if (overrideSession == null && requestId >= _sessionRestoredRequestId)
            {
                CheckSession(answered.Result.Response);
            }

            return answered.Result;
        });
    }

    protected override void Dispose(bool disposing)
    {
        Ready -= OnReady;
        base.Dispose(disposing);
    }

    private static bool IsExpiry(ZavError error, string message) =>
        error is ZavError.AuthExpired or ZavError.AuthInvalidated or ZavError.NetworkTokenInvalid
        || (error == ZavError.AuthException && message.Equals(QisAccountNotFound, StringComparison.OrdinalIgnoreCase));

    private void OnReady(object? sender, EventArgs args) => (_isSessionValid, _sessionRestoredRequestId) = (true, _currentRequestId);

    private void CheckSession(IWebResponse? response)
    {
        if (!_isSessionValid || response?.Status != Forbidden)
        {
            return;
        }

        var (error, message) = (ZavErrorUtils.GetZavError(response), GetResponseErrorMessage(response));
        if (IsExpiry(error, message))
        {
            _isSessionValid = false;
            RaiseSessionExpired();
            RaiseAuthenticationFailed(error, message);
        }
    }
}
