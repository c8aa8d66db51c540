using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Signs in players with another system's JSON web token (JWT).</summary>
public abstract class JwtLoginProviderBase : IDisposable
{
    /// <summary>Raised when the session of the last sign-in is no longer valid.</summary>
    public event EventHandler? SessionExpired;

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract Task<Result<ServiceClientJwtError>> LoginWithJwt(string? jwt);

    public abstract void Logout();

    protected abstract void Dispose(bool disposing);

    protected void RaiseSessionExpired() => SessionExpired.SafeInvoke(Log<JwtLoginProviderBase>.Instance, this, EventArgs.Empty);
}

/// <summary>Signs in players by setting the session of the service client.</summary>
public class JwtLoginProvider(ServiceClientBase? serviceClient) : JwtLoginProviderBase
{
    private bool _disposed;

    public override async Task<Result<ServiceClientJwtError>> LoginWithJwt(string? jwt)
    {
        Log<JwtLoginProvider>.Info("LoginWithJwt: [Redacted]");
        if (!IsUsable())
        {
            return Result<ServiceClientJwtError>.Error(ServiceClientJwtError.Internal, "Initialization Error");
        }

        // The previous session is about to be replaced, so its expiry is no longer reported.
        serviceClient!.SessionExpired -= OnSessionExpired;
        var result = await serviceClient.SetSessionFromJwt(jwt).ConfigureAwait(true);
        if (result.IsSuccessful)
        {
            // Another sign-in may have ended in the meantime, and there must be only one subscription.
            serviceClient.SessionExpired -= OnSessionExpired;
            serviceClient.SessionExpired += OnSessionExpired;
        }

        return result;
    }

    public override void Logout()
    {
        Log<JwtLoginProvider>.Info("Logout:");
        if (IsUsable())
        {
            serviceClient!.SessionExpired -= OnSessionExpired;
            serviceClient.SetSession(null);
        }
    }

    protected override void Dispose(bool disposing)
    {
        _disposed |= disposing;
        serviceClient?.SessionExpired -= OnSessionExpired;
    }

    private bool IsUsable() => Preconditions.False(_disposed, "disposed") && serviceClient != null;

    private void OnSessionExpired(object? sender, EventArgs args) => RaiseSessionExpired();
}
