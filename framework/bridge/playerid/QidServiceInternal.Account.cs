using System.Globalization;
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Determines the ID of players with an identity service account.</content>
internal sealed partial class QidServiceInternal
{
    private IQdkService? _qdkService;
    private IQIdentityService? _qIdentityService;

    public event EventHandler<QidChangedEventArgs>? OnChanged;

    private bool UsesLegacyAuthentication => _qIdentityService?.ShouldUseLegacyAuthentication != false;

    public void SetQdkService(IQdkService qdkService) => _qdkService = qdkService;

    public void SetQIdentityService(IQIdentityService qIdentityService) => _qIdentityService = qIdentityService;

    public void Initialize()
    {
        ValidationHelper.ValidateIsSet(_qdkService, nameof(IQdkService), GetType());
        ValidationHelper.ValidateIsSet(_qIdentityService, nameof(IQIdentityService), GetType());
        ServiceUtils.CheckPreloadedDependency(_userService);
        ServiceUtils.CheckPreloadedDependency(_persistencyService);
        ServiceUtils.CheckPreloadedDependency<IQApiService>(_apiService);
        _ = GetPersistedQid();
        _qIdentityService!.OnLegacyFlowUsageStateChanged += HandleLegacyFlowUsageStateChanged;
    }

    /// <summary>
    /// Requests the player's new ID as soon as they have been migrated to the identity service, so that <see cref="OnChanged"/> notifies
    /// other services.
    /// </summary>
    private void HandleLegacyFlowUsageStateChanged(object? sender, EventArgs args)
    {
        _logger.Debug("LegacyFlowUsageStateChanged with new state: {0}", UsesLegacyAuthentication);

        // A player is migrated only once.
        _qIdentityService!.OnLegacyFlowUsageStateChanged -= HandleLegacyFlowUsageStateChanged;
        if (!UsesLegacyAuthentication)
        {
            Get(success: null, error: null);
        }
    }

    private void RequestAccountQid(Action<string?> onComplete)
    {
        _logger.Debug("Waiting for QdkService to be logged in.");
        _qdkService!.WhenLoggedIn(loginResult => onComplete(UpdateQid(loginResult)), invokeImmediatelyOnPreviousLoginError: true);
    }

    /// <summary>
    /// Stores the ID of the player's account and returns it. If no account is known, returns the ID that is already stored, or null.
    /// </summary>
    private string? UpdateQid(Result<LoginError> loginResult)
    {
        var previousQid = GetPersistedQid();

        // The player keeps their account even if the login has failed.
        var accountId = _qIdentityService!.AccountDetails?.GameAccount?.PlayerId.Value;
        if (accountId is null or <= 0)
        {
            var logMessage = previousQid == null
                ? "QdkService login failure: {0}"
                : "QdkService login failure but found persistent qid: {0}";
            _logger.Debug(logMessage, loginResult.ErrorValue);
            return previousQid;
        }

        var qid = accountId.Value.ToString(CultureInfo.InvariantCulture);
        _logger.Debug("Qid retrieval with Qdk Service succeed: " + qid + ", persistent=" + previousQid);
        if (previousQid == qid)
        {
            return qid;
        }

        if (previousQid != null)
        {
            _logger.Warn("Qid has changed. This is likely happened due to an existing user that did not have FB or SIWA data.");
            _persistencyService!.SetString(QidConstants.PersistencyQidChangedKey, previousQid, flush: true);

            // The new ID is not stored yet, so listeners must use the ID that they receive.
            SafeInvoker.Raise(OnChanged, this, new QidChangedEventArgs(previousQid, qid));
        }

        StoreQid(qid);
        return qid;
    }
}
