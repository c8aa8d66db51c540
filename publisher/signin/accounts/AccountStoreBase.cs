using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>
/// Stores the accounts that players have signed in to on this device, so that they do not need to sign in again after a restart. Accounts
/// are deleted when players sign out.
/// </summary>
public abstract class AccountStoreBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Returns the account that the player signed in to most recently, or null if there is none.</summary>
    public abstract AccountDetails? GetLastUsedAccount();

    /// <summary>Returns all stored accounts, or null if the store has been disposed.</summary>
    public abstract IReadOnlyList<AccountDetails>? GetAccounts();

    /// <summary>
    /// Returns the player IDs of anonymous accounts that were deleted from this device. No other device knows these accounts, but the
    /// server still stores their data.
    /// </summary>
    public virtual IReadOnlyList<string> GetDeletedAnonymousPlayerIds() => [];

    /// <summary>Adds an account, or replaces the stored account with the same install credentials.</summary>
    public abstract void Save(AccountDetails? accountDetails);

    /// <summary>
    /// Marks a stored account as the one that the player signed in to last. If no account is marked, <see cref="GetLastUsedAccount"/>
    /// returns the account with the newest token.
    /// </summary>
    public virtual void SetLastUsedAccount(AccountDetails accountDetails)
    {
    }

    /// <summary>
    /// Returns whether the player has signed out of a login channel, or removed its login from their account, and not signed in again.
    /// </summary>
    public virtual bool HasSignedOutOf(AuthenticationMethod channel) => false;

    public virtual void StoreSignedOutState(AuthenticationMethod channel, bool hasSignedOut)
    {
    }

    /// <param name="deviceId">The identifier in the account's install credentials.</param>
    public abstract void Delete(long deviceId);

    public abstract void DeleteAll();

    /// <summary>Removes unreadable data so that new accounts can be stored.</summary>
    public virtual void RemoveUnreadableAccounts() => DeleteAll();

    protected abstract void Dispose(bool disposing);
}
