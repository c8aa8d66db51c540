namespace Quenza.Authentication;

/// <summary>Keeps every account that has signed in on this device, so that the next start needs no questions.</summary>
public abstract class AccountStoreBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>The account whose token was issued last.</summary>
    public abstract AccountDetails? GetLastUsedAccount();

    /// <summary>None when the store is disposed.</summary>
    public abstract IReadOnlyList<AccountDetails>? GetAccounts();

    /// <summary>Adds an account, or replaces what is known of the same installation.</summary>
    public abstract void Save(AccountDetails? accountDetails);

    /// <param name="deviceId">The identifier of the account's install credentials.</param>
    public abstract void Delete(long deviceId);

    public abstract void DeleteAll();

    /// <summary>Makes room for new accounts when the stored ones cannot be read.</summary>
    public virtual void PutAside() => DeleteAll();

    protected abstract void Dispose(bool disposing);
}
