using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Stores accounts in the preferences, which are encrypted.</summary>
public sealed class AccountStorePreferences(PreferencesBase? preferences, string? appId, string? preferencesKey) : AccountStoreBase
{
    public const string DefaultPreferencesKey = "quenza_accounts_v2";

    private readonly PreferencesRecordStore<AccountDetails, long>? _storedAccounts = PreferencesRecordStore<AccountDetails, long>.Create(
        preferences,
        appId,
        preferencesKey,
        AccountDetails.Parse,
        static account => account.ToJson(),
        static account => account.InstallCredentials?.Identifier ?? 0);

    private readonly PreferencesBase? _preferences = preferences;
    private readonly string _storageKey = PreferencesKey.ForApp(preferencesKey ?? "", appId ?? "");
    private bool _isDisposed;

    public AccountStorePreferences(PreferencesBase? preferences, string? appId)
        : this(preferences, appId, DefaultPreferencesKey)
    {
    }

    private string LastUsedAccountKey => _storageKey + "_last_used";

    private string DeletedPlayersKey => _storageKey + "_deleted_players";

    private PreferencesRecordStore<AccountDetails, long>? StoredAccounts =>
        Preconditions.False(_isDisposed, "isDisposed") ? _storedAccounts : null;

    public override AccountDetails? GetLastUsedAccount()
    {
        if (GetAccounts() is not { Count: > 0 } accounts)
        {
            return null;
        }

        // 0 means that no account is marked as the last one used.
        var lastUsedId = _preferences!.GetLong(LastUsedAccountKey);
        var lastUsedAccount = lastUsedId == 0
            ? null
            : accounts.FirstOrDefault(account => account.InstallCredentials?.Identifier == lastUsedId);
        return lastUsedAccount ?? accounts.MaxBy(static account => account.QisToken?.IssuedAt ?? default);
    }

    public override IReadOnlyList<AccountDetails>? GetAccounts() => StoredAccounts?.Read().AsReadOnly();

    public override IReadOnlyList<string> GetDeletedAnonymousPlayerIds()
    {
        // A deleted account can have been stored again, for example because the player could not switch to another account.
        var storedPlayerIds = (GetAccounts() ?? []).Select(static account => $"{account.GameAccount?.PlayerId}");
        return [.. ReadDeletedPlayerIds().Except(storedPlayerIds)];
    }

    public override void Save(AccountDetails? accountDetails)
    {
        if (Preconditions.NotNull(accountDetails, "accountToSave"))
        {
            StoredAccounts?.Save(accountDetails!);
        }
    }

    public override void SetLastUsedAccount(AccountDetails accountDetails)
    {
        if (StoredAccounts != null)
        {
            _preferences!.SetLong(LastUsedAccountKey, accountDetails.InstallCredentials?.Identifier ?? 0);
            _preferences.Save();
        }
    }

    public override bool HasSignedOutOf(AuthenticationMethod channel) =>
        StoredAccounts != null && _preferences!.HasKey(GetSignedOutKey(channel));

    public override void StoreSignedOutState(AuthenticationMethod channel, bool hasSignedOut)
    {
        // StoredAccounts is null if the store has been disposed or was created with invalid arguments.
        if (HasSignedOutOf(channel) == hasSignedOut || StoredAccounts == null)
        {
            return;
        }

        if (hasSignedOut)
        {
            _preferences!.SetBool(GetSignedOutKey(channel), true);
        }
        else
        {
            _preferences!.DeleteKey(GetSignedOutKey(channel));
        }

        _preferences.Save();
    }

    public override void Delete(long deviceId)
    {
        if (StoredAccounts is not { } storedAccounts)
        {
            return;
        }

        var account = storedAccounts.Read().Find(storedAccount => storedAccount.InstallCredentials?.Identifier == deviceId);
        if (account?.GameAccount != null)
        {
            UpdateDeletedPlayerIds(account);
        }

        storedAccounts.Delete(deviceId);
    }

    public override void DeleteAll() => StoredAccounts?.DeleteAll();

    /// <summary>Moves the unreadable accounts to a backup key, where they remain encrypted.</summary>
    public override void RemoveUnreadableAccounts() => StoredAccounts?.MoveToBackupKey();

    protected override void Dispose(bool disposing) => _isDisposed |= disposing;

    private string[] ReadDeletedPlayerIds() =>
        _preferences?.GetString(DeletedPlayersKey).Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];

    /// <summary>
    /// Stores the player ID of an anonymous account that is being deleted. If the account has a login by now, removes an ID that was stored
    /// earlier.
    /// </summary>
    private void UpdateDeletedPlayerIds(AccountDetails account)
    {
        string[] playerId = [$"{account.GameAccount!.PlayerId}"];
        var deletedPlayerIds = ReadDeletedPlayerIds();
        var updatedPlayerIds = account.IsAnonymous ? deletedPlayerIds.Union(playerId) : deletedPlayerIds.Except(playerId);
        _preferences!.SetString(DeletedPlayersKey, string.Join(',', updatedPlayerIds));
    }

    private string GetSignedOutKey(AuthenticationMethod channel) => $"{_storageKey}_left_{channel}";
}
