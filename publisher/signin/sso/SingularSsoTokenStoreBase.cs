namespace Quenza.Authentication;

/// <summary>Stores the newest single sign-on token, which the publisher's other apps on this device use to sign in.</summary>
public abstract class SingularSsoTokenStoreBase : IDisposable
{
    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract SsoTokenInfo? Get();

    public abstract void Save(SsoTokenInfo? ssoTokenInfo);

    public abstract void Delete();

    protected abstract void Dispose(bool disposing);
}
