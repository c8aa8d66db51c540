using Quenza.Core.ErrorHandling;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>A login that cannot be added to an account, because another one has it.</summary>
public sealed class AttachConflict
{
    /// <summary>One without a login is reported and stays empty.</summary>
    public AttachConflict(LoginCredentials? loginCredentials, Pid? playerId = null)
    {
        if (Preconditions.NotNull(loginCredentials, "loginCredentials"))
        {
            (LoginCredentials, PlayerId) = (loginCredentials, playerId);
        }
    }

    public LoginCredentials? LoginCredentials { get; set; }

    /// <summary>The account that has it, when that is known.</summary>
    public Pid? PlayerId { get; set; }
}
