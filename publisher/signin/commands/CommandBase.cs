using Quenza.Authentication.V2.Impl;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication.Command;

/// <summary>Base class for sign-in operations. Execute each instance only once.</summary>
/// <remarks>Runs synchronously until its first asynchronous wait. Exceptions are returned as errors.</remarks>
public abstract class CommandBase<TReturn, TError>
{
    private AuthenticationFlowContext? _context;

    /// <summary>The error that is returned if the context is missing or has been disposed.</summary>
    protected abstract TError PreconditionError { get; }

    protected abstract TError CanceledOperationError { get; }

    protected abstract TError ExceptionError { get; }

    protected AuthenticationFlowContext Context => _context!;

    protected AccountDetails? Account => Context.Account;

    protected AuthenticationFlowSettings Settings => Context.Settings;

    protected AuthenticationFlowCallbackMapper CallbackMapper => Context.CallbackMapper;

    protected AccountStoreBase AccountStore => Context.AccountStore;

    protected SingularSsoTokenStoreBase SsoTokenStore => Context.SsoTokenStore;

    protected IdentityServiceBase IdentityService => Context.IdentityService;

    protected MessagingServiceBase MessagingService => Context.MessagingService;

    protected AuthenticationFlowTrackingBase Tracking => Context.Tracking;

    protected ServiceClientBase ServiceClient => Context.ServiceClient;

    protected IReadOnlyList<LoginChannelBase> LoginChannels => Context.LoginChannels;

    protected IReadOnlyDictionary<AuthenticationMethod, LoginChannelBase> LoginChannelsByAuthMethod => Context.LoginChannelsByAuthMethod;

    protected bool Impersonating => Context.Impersonating;

    protected CommandLauncher CommandLauncher => Context.CommandLauncher;

    public async Task<Result<TReturn, TError>> Execute(AuthenticationFlowContext? context)
    {
        _context = context;
        if (!CheckStandardPreconditions())
        {
            return Result<TReturn, TError>.Error(PreconditionError);
        }

        try
        {
            return await OnExecute();
        }
        catch (OperationCanceledException e)
        {
            return Result<TReturn, TError>.Error(CanceledOperationError, "Operation Canceled", exception: e);
        }
        catch (Exception e)
        {
            return Result<TReturn, TError>.Error(ExceptionError, "Unexpected Exception", exception: e);
        }
    }

    protected abstract Task<Result<TReturn, TError>> OnExecute();

    private bool CheckStandardPreconditions()
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(_context, "context");
        checks.False(_context?.IsDisposed == true, "IsDisposed");
        return checks.IsSuccessful;
    }
}
