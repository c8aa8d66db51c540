namespace Quenza.Authentication;

/// <summary>Keeps the newest token with which other apps of the publisher on the device sign in.</summary>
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
