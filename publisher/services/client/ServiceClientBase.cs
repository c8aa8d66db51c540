using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Sends requests to the publisher's services, on behalf of either a signed-in player or the application itself.</summary>
/// <remarks>
/// Paths are relative to the URL in the settings. Requests can be sent from any thread, and every request ends with a result, even after an
/// error. All other members must be used on the main thread.
/// </remarks>
public abstract partial class ServiceClientBase : IDisposable
{
    /// <summary>
    /// Raised when a server reports that the player's session is no longer valid. <see cref="Session"/> continues to return the expired
    /// session.
    /// </summary>
    public event EventHandler? SessionExpired;

    /// <summary>Raised when requests can be sent on behalf of a player.</summary>
    public abstract event EventHandler? Ready;

    /// <summary>Raised when requests can be sent on behalf of the application.</summary>
    public abstract event EventHandler? ReadyInternalAuth;

    /// <summary>Raised after <see cref="SessionExpired"/>, with the reason.</summary>
    public abstract event EventHandler<AuthenticationFailedEventArgs>? AuthenticationFailed;

    /// <summary>Whether requests are sent on behalf of a player.</summary>
    public abstract bool HasUserAuth { get; }

    /// <summary>Whether requests are sent on behalf of the application instead of a player.</summary>
    /// <remarks>Must be overridden. The base implementation only logs an error and returns false.</remarks>
    public virtual bool HasInternalAuth
    {
        get
        {
            Log<ServiceClientBase>.Error("Override HasInternalAuth in implementation");
            return false;
        }
    }

    /// <summary>The player's session, or null if no player is signed in.</summary>
    public abstract ServiceSession? Session { get; }

    /// <summary>The settings, or null if the client has been disposed.</summary>
    public abstract ServicesSettings? Settings { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Returns a task that completes when requests can be sent on behalf of a player, or null if the client has been disposed.
    /// </summary>
    /// <remarks>
    /// The result of the task is always true. The task is cancelled if the client is disposed first. A completed task remains completed
    /// after the player has signed out.
    /// </remarks>
    public abstract Task<bool>? WaitForReady();

    /// <summary>
    /// Returns a task that completes when requests can be sent on behalf of the application, or null if the client has been disposed.
    /// </summary>
    public abstract Task<bool>? WaitForReadyInternalAuth();

    /// <summary>Makes the client send all later requests on behalf of the application. This cannot be undone.</summary>
    public abstract void SetInternalAuth();

    /// <summary>Makes the client send later requests on behalf of a player, or without a player if the session is null.</summary>
    public abstract void SetSession(ServiceSession? session);

    /// <summary>Exchanges another system's token for a session, and uses the session for later requests.</summary>
    public virtual Task<Result<ServiceClientJwtError>> SetSessionFromJwt(string? jwt) =>
        Task.FromResult(Result<ServiceClientJwtError>.Error(ServiceClientJwtError.Internal, "Not Implemented"));

    /// <summary>Sets the ID of the current run of the application, which is sent with each request.</summary>
    public abstract void SetQvAppLoadId(long? id);

    public void RaiseSessionExpired() => SessionExpired.SafeInvoke(Log<ServiceClientBase>.Instance, this, EventArgs.Empty);

    protected abstract void Dispose(bool disposing);
}
