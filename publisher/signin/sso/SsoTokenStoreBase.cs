using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication;

/// <summary>
/// Stores single sign-on tokens, which the publisher's other apps on this device use to sign in. There is one token per user account.
/// </summary>
public abstract class SsoTokenStoreBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Returns all stored tokens, or null if the store has been disposed.</summary>
    public abstract IReadOnlyList<SsoTokenInfo>? Get();

    public abstract void Save(SsoTokenInfo? ssoTokenInfo);

    /// <param name="userAccountId">The ID of the user account whose token to delete.</param>
    public abstract void Delete(Qid userAccountId);

    public abstract void DeleteAll();

    protected abstract void Dispose(bool disposing);
}
