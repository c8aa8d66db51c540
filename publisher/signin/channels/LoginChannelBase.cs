using Quenza.Authentication.Impl;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>A way outside of the publisher in which a player shows who he is, such as a social network.</summary>
public abstract class LoginChannelBase
{
    public abstract AuthenticationMethod AuthenticationMethod { get; }

    /// <summary>Whether <see cref="LoginFrictionless"/> can succeed without showing anything.</summary>
    public abstract bool SupportsFrictionless { get; }

    public abstract Task<bool> IsAuthenticated { get; }

    /// <summary>None where the channel does not tell.</summary>
    public virtual string? AuthenticationToken => null;

    public abstract Task<Result<LoginCredentials, LoginChannelErrorInfo>> Login();

    public abstract Task<Result<LoginCredentials, LoginChannelErrorInfo>> LoginFrictionless();

    public abstract Task<Result<LoginChannelErrorInfo>> Logout();
}
