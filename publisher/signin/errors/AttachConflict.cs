using Quenza.Core.ErrorHandling;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>A login that cannot be added to an account because it belongs to another account.</summary>
public sealed class AttachConflict
{
    /// <summary>Creates a conflict. If the login is null, logs an error and leaves the conflict empty.</summary>
    public AttachConflict(LoginCredentials? loginCredentials, Pid? playerId = null)
    {
        if (Preconditions.NotNull(loginCredentials, "loginCredentials"))
        {
            LoginCredentials = loginCredentials;
            PlayerId = playerId;
        }
    }

    public LoginCredentials? LoginCredentials { get; set; }

    /// <summary>The account that owns the login, or null if it is unknown.</summary>
    public Pid? PlayerId { get; set; }
}
