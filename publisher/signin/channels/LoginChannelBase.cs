using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>An external service that identifies players, such as a social network.</summary>
public abstract class LoginChannelBase
{
    public abstract AuthenticationMethod AuthenticationMethod { get; }

    /// <summary>Whether <see cref="LoginFrictionless"/> can succeed without showing any UI.</summary>
    public abstract bool SupportsFrictionless { get; }

    public abstract Task<bool> IsAuthenticated { get; }

    /// <summary>The authentication token, or null if the channel does not provide one.</summary>
    public virtual string? AuthenticationToken => null;

    public abstract Task<Result<LoginCredentials, LoginChannelErrorInfo>> Login();

    public abstract Task<Result<LoginCredentials, LoginChannelErrorInfo>> LoginFrictionless();

    public abstract Task<Result<LoginChannelErrorInfo>> Logout();
}
