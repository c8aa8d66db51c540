using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Keeps every account that has signed in on this device, so that the next start needs no questions.</summary>
public abstract class AccountStoreBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>The account that has signed in last.</summary>
    public abstract AccountDetails? GetLastUsedAccount();

    /// <summary>None when the store is disposed.</summary>
    public abstract IReadOnlyList<AccountDetails>? GetAccounts();

    /// <summary>Adds an account, or replaces what is known of the same installation.</summary>
    public abstract void Save(AccountDetails? accountDetails);

    /// <summary>Notes that a stored account has signed in. Without such a note the one whose token was issued last counts.</summary>
    public virtual void Remember(AccountDetails accountDetails)
    {
    }

    /// <summary>Whether the player has signed out of a login channel, and not in again.</summary>
    public virtual bool HasLeft(AuthenticationMethod channel) => false;

    public virtual void SetHasLeft(AuthenticationMethod channel, bool hasLeft)
    {
    }

    /// <param name="deviceId">The identifier of the account's install credentials.</param>
    public abstract void Delete(long deviceId);

    public abstract void DeleteAll();

    /// <summary>Makes room for new accounts when the stored ones cannot be read.</summary>
    public virtual void PutAside() => DeleteAll();

    protected abstract void Dispose(bool disposing);
}
