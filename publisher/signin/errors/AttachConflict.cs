using Quenza.Core.ErrorHandling;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>A login that cannot be added to an account because it belongs to another account.</summary>
public sealed class AttachConflict
{
    /// <param name="loginCredentials">
    /// The login that belongs to another account. If null, an error is logged and all properties are null.
    /// </param>
    /// <param name="playerId">The account that owns the login, or null if it is unknown.</param>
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
