using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using V2 = Quenza.Authentication.V2;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Creates the player's new account at the publisher, and makes its ID the player's ID.</content>
public partial class QIdentityMigrator
{
    /// <summary>Replaces the player's ID with the ID of their new account, if that has not been done yet. The old ID stays stored.</summary>
    /// <returns>Whether the ID was replaced.</returns>
    public bool TryCompleteIfMigrationExecutionSuccess()
    {
        if (IsApplied || !IsExecuted)
        {
            _logger.Debug(IsApplied ? "Migration applied already." : "Migration did not get executed.");
            return false;
        }

        if (!ReplaceQid())
        {
            _logger.Error("Migration executed but something went wrong when we try to apply it.");
            return false;
        }

        IsApplied = SaveFlag(AppliedKey);
        MarkAsQIdentityUser();
        _logger.Debug("Migration applied successfully.");
        return true;
    }

    private async Task Migrate()
    {
        Result<AccountDetails, IdentityErrorInfo> result;
        try
        {
            var login = new LoginCredentials(AuthenticationMethod.SNUID, $"{VQH4CommonConsts.Qid.NetworkIdVrelworks}", _userService.GetUserId());
            result = await _qdkService.Qdk!.Get<V2.MigrationFlowBase>().MigrateV2(login, null, partialFacebookMigrationEnabled: false);
        }
        catch (Exception e)
        {
            _logger.Error("The player could not be brought over.", e);
            RaiseMigrationCompleted(false);
            return;
        }

        if (!result.IsSuccessful)
        {
            _logger.Debug($"QIS migration has failed: (Task: {true}) {result.ErrorValue} {result.ErrorInfo}");
            RaiseMigrationCompleted(false);
            return;
        }

        _logger.Debug("QIS migration execution succeed.");
        AccountDetails = _qdkService.Qdk!.Get<V2.AuthenticationFlowBase>().Account;
        _persistencyService.SetString(PendingQidKey, $"{AccountDetails?.GameAccount?.PlayerId}", true);
        IsExecuted = SaveFlag(ExecutedKey);
        if (!TryCompleteIfMigrationExecutionSuccess())
        {
            _logger.Error("QIS migration could not complete after successful migration.");
        }

        RaiseMigrationCompleted(true);
    }

    private bool ReplaceQid()
    {
        if (_persistencyService.GetString(PendingQidKey, null) is not { Length: > 0 } pending)
        {
            _logger.Error("There is no pending migrated qid found in database which is not expected at this point.");
            return false;
        }

        if (GetPersistentQid() is { Length: > 0 } current)
        {
            _logger.Debug(current == pending
                ? "Qids are the same. No need to swap."
                : "Swapping legacy qid '" + current + "' with new qid '" + pending + "'");
            _persistencyService.SetString(LegacyQidKey, current, true);
        }
        else
        {
            _logger.Warn("There is no current qid found in database. Setting pending qid as new.");
        }

        _persistencyService.SetString(QidConstants.PersistencyQidKey, pending, true);
        return true;
    }
}
