using Nexo;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>Synchronises the player's IDs on other networks with the studio's backend before the migration.</content>
public partial class QIdentityMigrator
{
    /// <summary>Migrates the player's account if the experiment enables it.</summary>
    public void MigrateIfEligible()
    {
        var isFetchedOrFetching = _migrationExperiment.DidFetched || _migrationExperiment.InProgress;
        _migrationExperiment.WhenFetched(MigrateIfEnabled, ignoreCache: false);
        if (!isFetchedOrFetching)
        {
            _migrationExperiment.Initialize();
        }
    }

    private void MigrateIfEnabled()
    {
        if (_migrationExperiment.MigrationConfig == null)
        {
            _logger.Debug("Migration config cannot fetched. Won't get executed.");
            return;
        }

        if (!IsMigrationEnabled)
        {
            _logger.Debug("Migration is not enabled for this session. Won't get executed.");
            return;
        }

        if (_notifier == null)
        {
            _logger.Debug("No Auth Data Notifier has been set. Continue on migration.");
            SynchronizeLogins(gameLogins: []);
            return;
        }

        _logger.Debug("Subscribing to Auth Data Notifier and waiting...");
        _notifier.WhenNotifiedOnce((logins, _) => SynchronizeLogins(logins));
    }

    private void SynchronizeLogins(AuthData[] gameLogins)
    {
        _logger.Debug("Auth Data provided via Bridge. Synchronizing the data...");
        _api.GetUserAuthentications(
            new VPostGetUserAuthenticationsRequestData(_userService.GetUserId()),
            async response => await SaveMissingLogins(gameLogins, response.Authentications),
            error =>
            {
                _logger.Error($"An error occurred while getting user authentication: {error.ErrorType} {error.ErrorMessage}");
                HandleSyncCompleted(success: false, noMigrationNeeded: false);
            });
    }

    /// <summary>Sends the player's logins to the server, except those that the server already knows.</summary>
    private async Task SaveMissingLogins(AuthData[] gameLogins, List<Dictionary<string, string?>?>? serverRecords)
    {
        var serverLogins = ReadServerLogins(serverRecords ?? []);
        if (serverLogins == null)
        {
            HandleSyncCompleted(success: false, noMigrationNeeded: false);
            return;
        }

        if (serverLogins.Count == 0)
        {
            _logger.Warn("No authentication data got from server. Saving the auth data.");
        }

        var missingLogins = gameLogins.Except(serverLogins).ToArray();
        if (missingLogins.Length == 0)
        {
            var hasLogins = serverLogins.Count > 0;
            _logger.Debug(hasLogins
                ? "No need to sync auth data with server. Is migration still needed?: True"
                : "There is no auth data to be synced.");

            // Without any logins, the player has no old account that could be migrated.
            HandleSyncCompleted(success: hasLogins, noMigrationNeeded: !hasLogins);
            return;
        }

        _logger.Debug("Saving the auth list.");
        var results = await Task.WhenAll(missingLogins.Select(SaveLogin));
        var areAllSaved = Array.TrueForAll(results, static isSaved => isSaved);
        _logger.Debug("All Save User Authentication tasks completion result in: {0}", areAllSaved);
        HandleSyncCompleted(areAllSaved, noMigrationNeeded: false);
    }

    /// <summary>Returns the logins in the server's response, or null if any record is incomplete.</summary>
    private List<AuthData>? ReadServerLogins(List<Dictionary<string, string?>?> records)
    {
        var logins = new List<AuthData>();
        foreach (var record in records)
        {
            if (record == null)
            {
                _logger.Error("One of the authentication data row is empty.");
                return null;
            }

            var type = record.GetValueOrDefault("type");
            var id = record.GetValueOrDefault("id");
            if (string.IsNullOrEmpty(type) || string.IsNullOrEmpty(id))
            {
                _logger.Error("Either type or id fields are empty in response");
                return null;
            }

            logins.Add(new AuthData(type, id));
        }

        return logins;
    }

    private Task<bool> SaveLogin(AuthData login)
    {
        var completion = new TaskCompletionSource<bool>();
        _api.SaveUserAuthentications(
            new VPostSaveUserAuthenticationsRequestData(_userService.GetUserId(), login),
            response =>
            {
                _logger.Debug("SaveUserAuthentication got response with status: " + response.Status);
                completion.SetResult(response.Status == "ok");
            },
            error =>
            {
                _logger.Warn("SaveUserAuthentication request has failed: {0}", error.ErrorMessage);
                completion.SetResult(false);
            });
        return completion.Task;
    }

    /// <summary>
    /// Starts the migration if the player's logins have been synchronized. If no migration is needed, marks the player as a user of the
    /// identity service.
    /// </summary>
    private void HandleSyncCompleted(bool success, bool noMigrationNeeded)
    {
        if (success)
        {
            SafeInvoker.FireAndForget(Migrate());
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
