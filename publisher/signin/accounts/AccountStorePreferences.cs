using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Impl;

/// <summary>Stores accounts in the preferences, which are encrypted.</summary>
public sealed class AccountStorePreferences(PreferencesBase? preferences, string? appId, string? preferencesKey) : AccountStoreBase
{
    public const string DefaultPreferencesKey = "quenza_accounts_v2";

    private readonly StoredRecords<AccountDetails, long>? _accounts = StoredRecords<AccountDetails, long>.Create(
        preferences,
        appId,
        preferencesKey,
        AccountDetails.Parse,
        static account => account.ToJson(),
        static account => account.InstallCredentials?.Identifier ?? 0);

    private readonly PreferencesBase? _preferences = preferences;
    private readonly string _key = StoredRecords<AccountDetails, long>.KeyFor(preferencesKey ?? "", appId ?? "");
    private bool _isDisposed;

    public AccountStorePreferences(PreferencesBase? preferences, string? appId)
        : this(preferences, appId, DefaultPreferencesKey)
    {
    }

    private string LastUsedKey => _key + "_last_used";

    private StoredRecords<AccountDetails, long>? Accounts => Preconditions.False(_isDisposed, "isDisposed") ? _accounts : null;

    public override AccountDetails? GetLastUsedAccount()
    {
        if (GetAccounts() is not { Count: > 0 } accounts)
        {
            return null;
        }

        var lastUsedId = _preferences!.GetLong(LastUsedKey);
        var lastUsedAccount = lastUsedId == 0
            ? null
            : accounts.FirstOrDefault(account => account.InstallCredentials?.Identifier == lastUsedId);
        return lastUsedAccount ?? accounts.MaxBy(static account => account.QisToken?.IssuedAt ?? default);
    }

    public override IReadOnlyList<AccountDetails>? GetAccounts() => Accounts?.Read().AsReadOnly();

    public override void Save(AccountDetails? accountDetails)
    {
        if (Preconditions.NotNull(accountDetails, "accountToSave"))
        {
            Accounts?.Save(accountDetails!);
        }
    }

    public override void Remember(AccountDetails accountDetails)
    {
        if (Accounts != null)
        {
            _preferences!.SetLong(LastUsedKey, accountDetails.InstallCredentials?.Identifier ?? 0);
            _preferences.Save();
        }
    }

    public override bool HasLeft(AuthenticationMethod channel) => Accounts != null && _preferences!.HasKey(LeftKey(channel));

    public override void SetHasLeft(AuthenticationMethod channel, bool hasLeft)
    {
        if (HasLeft(channel) == hasLeft || Accounts == null)
        {
            return;
        }

        if (hasLeft)
        {
            _preferences!.SetBool(LeftKey(channel), true);
        }
        else
        {
            _preferences!.DeleteKey(LeftKey(channel));
        }

        _preferences.Save();
    }

    public override void Delete(long deviceId) => Accounts?.Delete(deviceId);

    public override void DeleteAll() => Accounts?.DeleteAll();

    /// <summary>Moves the unreadable data to a backup key, where it stays encrypted.</summary>
    public override void PutAside() => Accounts?.PutAside();

    protected override void Dispose(bool disposing) => _isDisposed |= disposing;

    private string LeftKey(AuthenticationMethod channel) => $"{_key}_left_{channel}";
}
