using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using V2 = Quenza.Authentication.V2;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Creates the player's new account with the publisher, and replaces the player's ID with the ID of this account.</content>
public partial class QIdentityMigrator
{
    /// <summary>
    /// Replaces the player's ID with the ID of their new account, unless this has already been done. Stores the old ID under another key.
    /// Returns whether the ID was replaced.
    /// </summary>
    public bool TryCompleteIfMigrationExecutionSuccess()
    {
        if (IsApplied)
        {
            _logger.Debug("Migration applied already.");
            return false;
        }

        if (!IsExecuted)
        {
            _logger.Debug("Migration did not get executed.");
            return false;
        }

        if (!ReplaceQid())
        {
            _logger.Error("Migration executed but something went wrong when we try to apply it.");
            return false;
        }

        SaveFlag(AppliedKey);
        IsApplied = true;
        MarkAsQIdentityUser();
        _logger.Debug("Migration applied successfully.");
        return true;
    }

    /// <summary>
    /// Creates the player's account with the publisher, and replaces the player's ID. If this fails, the player keeps the old ID.
    /// </summary>
    private async Task Migrate()
    {
        Result<AccountDetails, IdentityErrorInfo> result;
        try
        {
            var login = new LoginCredentials(AuthenticationMethod.SNUID, $"{VQH4CommonConsts.Qid.NetworkIdVrelworks}", _userService.GetUserId());
            result = await _qdkService.Qdk!.Get<V2.MigrationFlowBase>().MigrateV2(
                login, externalLogins: null, partialFacebookMigrationEnabled: false);
        }
        catch (Exception e)
        {
            _logger.Error("The migration of the player's account failed.", e);
            RaiseMigrationCompleted(isMigrated: false);
            return;
        }

        if (!result.IsSuccessful)
        {
            _logger.Debug($"QIS migration has failed: (Task: True) {result.ErrorValue} {result.ErrorInfo}");
            RaiseMigrationCompleted(isMigrated: false);
            return;
        }

        _logger.Debug("QIS migration execution succeed.");
        AccountDetails = _qdkService.Qdk!.Get<V2.AuthenticationFlowBase>().Account;
        _persistencyService.SetString(PendingQidKey, $"{AccountDetails?.GameAccount?.PlayerId}", flush: true);
        SaveFlag(ExecutedKey);
        IsExecuted = true;
        if (!TryCompleteIfMigrationExecutionSuccess())
        {
            _logger.Error("QIS migration could not complete after successful migration.");
        }

        RaiseMigrationCompleted(isMigrated: true);
    }

    /// <summary>
    /// Replaces the stored ID of the player with the ID of the new account, and stores the old ID under another key. Returns false if there
    /// is no new ID.
    /// </summary>
    private bool ReplaceQid()
    {
        var newQid = _persistencyService.GetString(PendingQidKey, null);
        if (string.IsNullOrEmpty(newQid))
        {
            _logger.Error("There is no pending migrated qid found in database which is not expected at this point.");
            return false;
        }

        var oldQid = GetPersistentQid();
        if (string.IsNullOrEmpty(oldQid))
        {
            _logger.Warn("There is no current qid found in database. Setting pending qid as new.");
        }
        else
        {
            _logger.Debug(oldQid == newQid
                ? "Qids are the same. No need to swap."
                : "Swapping legacy qid '" + oldQid + "' with new qid '" + newQid + "'");

            // Stored even if both IDs are the same.
            _persistencyService.SetString(LegacyQidKey, oldQid, flush: true);
        }

        _persistencyService.SetString(QidConstants.PersistencyQidKey, newQid, flush: true);
        return true;
    }
}
