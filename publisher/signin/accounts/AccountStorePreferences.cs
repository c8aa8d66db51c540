using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <summary>Keeps the accounts in the preferences, which encrypt them.</summary>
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

    private bool _isDisposed;

    public AccountStorePreferences(PreferencesBase? preferences, string? appId)
        : this(preferences, appId, DefaultPreferencesKey)
    {
    }

    private StoredRecords<AccountDetails, long>? Accounts => Preconditions.False(_isDisposed, "isDisposed") ? _accounts : null;

    public override AccountDetails? GetLastUsedAccount() => GetAccounts()?.MaxBy(static account => account.QisToken?.IssuedAt ?? default);

    public override IReadOnlyList<AccountDetails>? GetAccounts() => Accounts?.Read().AsReadOnly();

    public override void Save(AccountDetails? accountDetails)
    {
        if (Preconditions.NotNull(accountDetails, "accountToSave"))
        {
            Accounts?.Save(accountDetails!);
        }
    }

    public override void Delete(long deviceId) => Accounts?.Delete(deviceId);

    public override void DeleteAll() => Accounts?.DeleteAll();

    /// <summary>Keeps the unreadable text under another key, encrypted as before.</summary>
    public override void PutAside() => Accounts?.PutAside();

    protected override void Dispose(bool disposing) => _isDisposed |= disposing;
}
