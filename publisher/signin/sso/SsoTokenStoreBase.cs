using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication;

/// <summary>Keeps the tokens with which other apps of the publisher on the device sign in, one for each person.</summary>
public abstract class SsoTokenStoreBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>None when the store is disposed.</summary>
    public abstract IReadOnlyList<SsoTokenInfo>? Get();

    public abstract void Save(SsoTokenInfo? ssoTokenInfo);

    /// <param name="userAccountId">Whose tokens to remove.</param>
    public abstract void Delete(Qid userAccountId);

    public abstract void DeleteAll();

    protected abstract void Dispose(bool disposing);
}
