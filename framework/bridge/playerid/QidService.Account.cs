/*
 * Determines the ID of a player with an identity service account and announces when it replaces a
 * different one. Initialize subscribes to the change of the legacy state, whose handler calls Get
 * once the player is no longer legacy. AskAccount waits for the login and lets TakeOver choose
 * between the account's ID and the stored one.
 */
using System.Globalization;
using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The id of a player who has an account at the identity service.</summary>
public partial class QidService
{
    private IQdkService? _qdkService;
    private IQIdentityService? _qIdentityService;

    public event Action<QidChangedEventArgs>? OnChanged;

    /// <summary>
    /// A missing identity service counts as legacy, because null != false is true.
    /// </summary>
    private bool IsLegacy => _qIdentityService?.ShouldUseLegacyAuthentication != false;

    public void Initialize(IQdkService qdkService, IQIdentityService qIdentityService)
    {
        (_qdkService, _qIdentityService) = (qdkService, qIdentityService);
        // The result is dropped; the call only loads a stored ID before the legacy state can
        // change.
        _ = GetPersistedQid();
        qIdentityService.OnLegacyFlowUsageStateChanged += HandleLegacyFlowUsageStateChanged;
    }

    /// <summary>Does not wait for somebody to ask: others act on a change.</summary>
    private void HandleLegacyFlowUsageStateChanged(object? sender, EventArgs args)
    {
        logger.Debug("LegacyFlowUsageStateChanged with new state: {0}", IsLegacy);
        // Unsubscribes before the state is checked, so just one notification is handled, whatever
        // the new state is.
        _qIdentityService!.OnLegacyFlowUsageStateChanged -= HandleLegacyFlowUsageStateChanged;
        if (!IsLegacy)
        {
            Get(null, null);
        }
    }

    private void AskAccount(Action<string?> end)
    {
        logger.Debug("Waiting for QdkService to be logged in.");
        // The last argument asks for an immediate callback if an earlier login has already failed,
        // so the caller is not left waiting.
        _qdkService!.WhenLoggedIn(login => end(TakeOver(login)), true);
    }

    /// <summary>The id of the account, or the one that is known while nobody is signed in.</summary>
    private string? TakeOver(Result<LoginError> login)
    {
        var previous = GetPersistedQid();
        // Needs both a successful login and a positive ID. With "12" stored, an account ID of 0 or
        // null returns "12", while 34 goes on and replaces it.
        if (!login.IsSuccessful || _qIdentityService!.AccountDetails?.GameAccount?.PlayerId.Value is not (> 0 and var id))
        {
            logger.Debug(previous == null ? "QdkService login failure: {0}" : "QdkService login failure but found persistent qid: {0}", login.ErrorValue);
            return previous;
        }

        var qid = id.ToString(CultureInfo.InvariantCulture);
        if (previous == qid)
        {
            return qid;
        }

        if (previous != null)
        {
            logger.Warn("Qid has changed. This is likely happened due to an existing user that did not have FB or SIWA data.");
            _persistencyService!.SetString(QidConstants.PersistencyQidChangedKey, previous, true);
            // Raised before Store, so listeners that read the stored ID still see the previous one
            // and must take the new one from the arguments. A first ID has no predecessor and
            // raises nothing.
            Guard.Raise(OnChanged, new QidChangedEventArgs(previous, qid));
        }

        Store(qid);
        return qid;
    }
}
