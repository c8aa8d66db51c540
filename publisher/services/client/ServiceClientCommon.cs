using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>
/// Base class of service clients. Manages the authentication of requests, which are sent on behalf of a player or the application.
/// </summary>
public abstract partial class ServiceClientCommon : ServiceClientBase
{
    private readonly TaskCompletionSource<bool> _internalAuthReadySource = new();
    private TaskCompletionSource<bool> _readySource = new();
    private ServiceSession? _session;
    private ServiceClientJwt? _serviceClientJwt;

    // If several sessions are requested at the same time, the last request wins, even if its response arrives first.
    private int _lastSessionRequestId;
    private int _currentSessionRequestId;

    public override event EventHandler? Ready;

    public override event EventHandler? ReadyInternalAuth;

    public override event EventHandler<AuthenticationFailedEventArgs>? AuthenticationFailed;

    public override bool HasUserAuth => IsUsable() && _session?.HasToken == true && !IsInternalAuth;

    public override bool HasInternalAuth => IsUsable() && IsInternalAuth;

    public override ServiceSession? Session => IsUsable() ? _session : null;

    protected internal bool IsDisposed { get; private set; }

    protected bool IsInternalAuth { get; private set; }

    protected long? QvAppLoadId { get; private set; }

    public override Task<bool>? WaitForReady() => IsUsable() ? _readySource.Task : null;

    public override Task<bool>? WaitForReadyInternalAuth() => IsUsable() ? _internalAuthReadySource.Task : null;

    public override void SetInternalAuth()
    {
        if (IsUsable())
        {
            IsInternalAuth = true;
            _internalAuthReadySource.TrySetResult(true);
            ReadyInternalAuth.SafeInvoke(Log<ServiceClientCommon>.Instance, this, EventArgs.Empty);
        }
    }

    /// <summary>Replaces the session. A session that was requested earlier with a JWT is ignored if it arrives later.</summary>
    public override void SetSession(ServiceSession? session)
    {
        if (IsUsable())
        {
            _lastSessionRequestId++;
            SetSession(session, _lastSessionRequestId);
        }
    }

    public override async Task<Result<ServiceClientJwtError>> SetSessionFromJwt(string? jwt)
    {
        if (!IsUsable())
        {
            return Result<ServiceClientJwtError>.Error(ServiceClientJwtError.Internal, "Service Client is disposed");
        }

        Log<ServiceClientCommon>.Debug("SetSessionFromJwt called");
        _serviceClientJwt ??= new ServiceClientJwt(this);
        _lastSessionRequestId++;
        var sessionRequestId = _lastSessionRequestId;
        var result = await _serviceClientJwt.SessionFromJwt(jwt).ConfigureAwait(true);
        Log<ServiceClientCommon>.Debug("SetSessionFromJwt Succeeded: {0}", result.IsSuccessful);
        if (!result.IsSuccessful)
        {
            Log<ServiceClientCommon>.Error("SetSessionFromJwt Error: {0}", result.ErrorInfo);
            return Result<ServiceClientJwtError>.Error(result.ErrorInfo);
        }

        var isOutdated = sessionRequestId < _currentSessionRequestId;
        if (isOutdated || IsDisposed)
        {
            return Result<ServiceClientJwtError>.Error(ServiceClientJwtError.Internal, "The session has changed in the meantime.");
        }

        SetSession(result.SuccessValue, sessionRequestId);
        return Result<ServiceClientJwtError>.Success();
    }

    public override void SetQvAppLoadId(long? id)
    {
        if (IsUsable())
        {
            QvAppLoadId = id;
        }
    }

    public void RaiseAuthenticationFailed(ZavError zavError, string? errorMessage) => AuthenticationFailed.SafeInvoke(
        Log<ServiceClientCommon>.Instance, this, new AuthenticationFailedEventArgs(zavError, errorMessage));

    protected override void Dispose(bool disposing)
    {
        if (!IsDisposed)
        {
            IsDisposed = true;
            if (disposing)
            {
                _readySource.TrySetCanceled();
                _internalAuthReadySource.TrySetCanceled();
            }
        }
    }

    private PreconditionsResult IsUsable() => Preconditions.False(IsDisposed, "disposed");

    private void SetSession(ServiceSession? session, int sessionRequestId)
    {
        _session = session;
        _currentSessionRequestId = sessionRequestId;
        if (session != null)
        {
            // Complete the waiting tasks before the event is raised.
            CompleteWaitForReady();
            BroadcastIfReady();
            session.TokenSet += OnTokenSet;
        }
    }

    private void OnTokenSet(object? sender, EventArgs args)
    {
        if (!IsDisposed)
        {
            BroadcastIfReady();
        }
    }

    /// <summary>
    /// If a player is signed in, raises <see cref="Ready"/> and completes the task returned by <see cref="WaitForReady"/>. Otherwise,
    /// replaces the task if it is already completed, so that later callers wait for the token of the new session.
    /// </summary>
    private void BroadcastIfReady()
    {
        if (HasUserAuth)
        {
            Ready.SafeInvoke(Log<ServiceClientCommon>.Instance, this, EventArgs.Empty);
        }

        var hasCompletedTask = CompleteWaitForReady();
        if (!hasCompletedTask && _readySource.Task.IsCompleted && !HasUserAuth)
        {
            // The new session has no token yet, so callers must wait again.
            _readySource = new TaskCompletionSource<bool>();
        }
    }

    /// <summary>
    /// Completes the task returned by <see cref="WaitForReady"/> if a player is signed in. Returns whether this call has completed the
    /// task.
    /// </summary>
    private bool CompleteWaitForReady() => HasUserAuth && _readySource.TrySetResult(true);
}
