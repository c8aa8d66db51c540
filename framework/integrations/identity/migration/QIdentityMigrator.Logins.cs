using Nexo;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Synchronises the player's IDs in other networks with the studio's backend before the migration.</content>
public partial class QIdentityMigrator
{
    /// <summary>Migrates the player's account if the experiment enables it.</summary>
    public void MigrateIfEligible()
    {
        var isKnown = _pallix.DidFetched || _pallix.InProgress;
        _pallix.WhenFetched(MigrateIfEnabled, ignoreCache: false);
        if (!isKnown)
        {
            _pallix.Initialize();
        }
    }

    private void MigrateIfEnabled()
    {
        if (_pallix.MigrationConfig == null)
        {
            _logger.Debug("Migration config cannot fetched. Won't get executed.");
        }
        else if (!IsMigrationEnabled)
        {
            _logger.Debug("Migration is not enabled for this session. Won't get executed.");
        }
        else if (_notifier != null)
        {
            _logger.Debug("Subscribing to Auth Data Notifier and waiting...");
            _notifier.WhenNotifiedOnce((known, _) => SynchronizeLogins(known));
        }
        else
        {
            _logger.Debug("No Auth Data Notifier has been set. Continue on migration.");
            SynchronizeLogins([]);
        }
    }

    private void SynchronizeLogins(AuthData[] known)
    {
        _logger.Debug("Auth Data provided via Bridge. Synchronizing the data...");
        _api.GetUserAuthentications(
            new VPostGetUserAuthenticationsRequestData(_userService.GetUserId()),
            async answer => await SaveMissingLogins(known, answer.Authentications),
            error =>
            {
                _logger.Error($"An error occurred while getting user authentication: {error.ErrorType} {error.ErrorMessage}");
                HandleSyncCompleted(success: false, noMigrationNeeded: false);
            });
    }

    private async Task SaveMissingLogins(AuthData[] known, List<Dictionary<string, string?>?>? stored)
    {
        var server = new List<AuthData>();
        foreach (var row in stored ?? [])
        {
            if (row == null || row.GetValueOrDefault("type") is not { Length: > 0 } type || row.GetValueOrDefault("id") is not { Length: > 0 } id)
            {
                _logger.Error(row == null ? "One of the authentication data row is empty." : "Either type or id fields are empty in response");
                HandleSyncCompleted(success: false, noMigrationNeeded: false);
                return;
            }

            server.Add(new AuthData(type, id));
        }

        if (server.Count == 0)
        {
            _logger.Warn("No authentication data got from server. Saving the auth data.");
        }

        var missing = known.Except(server).ToArray();
        if (missing.Length == 0)
        {
            _logger.Debug(server.Count == 0
                ? "There is no auth data to be synced."
                : "No need to sync auth data with server. Is migration still needed?: True");
            HandleSyncCompleted(server.Count > 0, server.Count == 0);
            return;
        }

        _logger.Debug("Saving the auth list.");
        var results = await Task.WhenAll(missing.Select(SaveLogin));
        var areSaved = Array.TrueForAll(results, static isSaved => isSaved);
        _logger.Debug("All Save User Authentication tasks completion result in: {0}", areSaved);
        HandleSyncCompleted(areSaved, noMigrationNeeded: false);
    }

    private Task<bool> SaveLogin(AuthData login)
    {
        var end = new TaskCompletionSource<bool>();
        _api.SaveUserAuthentications(
            new VPostSaveUserAuthenticationsRequestData(_userService.GetUserId(), login),
            answer =>
            {
                _logger.Debug("SaveUserAuthentication got response with status: " + answer.Status);
                end.SetResult(answer.Status == "ok");
            },
            error =>
            {
                _logger.Warn("SaveUserAuthentication request has failed: {0}", error.ErrorMessage);
                end.SetResult(false);
            });
        return end.Task;
    }

    private void HandleSyncCompleted(bool success, bool noMigrationNeeded)
    {
        if (success)
        {
            Guard.FireAndForget(Migrate());
        }
        else if (noMigrationNeeded)
        {
            _logger.Debug("No migration needed after analyzing social auth data.");
            MarkAsQIdentityUser();
        }
        else
        {
            _logger.Error("Synchronization of Auth data did not completed successfully. Cannot continue on Migration.");
        }
    }
}
