using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>
/// Speaks to the publisher's services, for a signed-in player or for the application itself. Paths are relative to the address in the
/// settings. A request may come from any thread, and ends with a result, whatever goes wrong; the rest belongs on the main thread.
/// </summary>
public abstract partial class ServiceClientBase : IDisposable
{
    /// <summary>Raised when a server says that the player's session is no longer valid; the session stays set.</summary>
    public event EventHandler? SessionExpired;

    /// <summary>Raised when requests can be made in a player's name.</summary>
    public abstract event EventHandler? Ready;

    /// <summary>Raised when requests can be made in the application's name.</summary>
    public abstract event EventHandler? ReadyInternalAuth;

    /// <summary>Raised after <see cref="SessionExpired"/>, with the reason.</summary>
    public abstract event EventHandler<AuthenticationFailedEventArgs>? AuthenticationFailed;

    /// <summary>Whether requests are made in a player's name.</summary>
    public abstract bool HasUserAuth { get; }

    /// <summary>Whether requests are made in the application's name.</summary>
    public virtual bool HasInternalAuth
    {
        get
        {
            Log<ServiceClientBase>.Error("Override HasInternalAuth in implementation");
            return false;
        }
    }

    /// <summary>The player's session; none when nobody is signed in.</summary>
    public abstract ServiceSession? Session { get; }

    /// <summary>None once the client is disposed.</summary>
    public abstract ServicesSettings? Settings { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Ends when requests can be made in a player's name, cancelled when the client is disposed before; none afterwards.</summary>
    public abstract Task<bool>? WaitForReady();

    /// <summary>As <see cref="WaitForReady"/>, for the application's name.</summary>
    public abstract Task<bool>? WaitForReadyInternalAuth();

    /// <summary>Makes all further requests in the application's name; there is no way back.</summary>
    public abstract void SetInternalAuth();

    /// <summary>Makes further requests in the name of a player, or of nobody.</summary>
    public abstract void SetSession(ServiceSession? session);

    /// <summary>Asks for the session that belongs to a token of another system, and sets it.</summary>
    public virtual Task<Result<ServiceClientJwtError>> SetSessionFromJwt(string? jwt) =>
        Task.FromResult(Result<ServiceClientJwtError>.Error(ServiceClientJwtError.Internal, "Not Implemented"));

    /// <summary>Sets the number of this start of the application that is sent with each request.</summary>
    public abstract void SetQvAppLoadId(long? id);

    public void RaiseSessionExpired() => SessionExpired.SafeInvoke(Log<ServiceClientBase>.Instance, this, EventArgs.Empty);

    protected abstract void Dispose(bool disposing);
}
