using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Owns the publisher's SDK in the running game.</summary>
public interface IQdkService : IService
{
    /// <summary>The publisher's services; none before the service has started, and where they could not be built.</summary>
    Quenza.Core.Qdk? Qdk { get; }

    /// <summary>Whether the player has only the studio's id, and the studio signs him in.</summary>
    bool ShouldUseLegacyAuthentication { get; }

    /// <summary>The player's account of the identity service.</summary>
    AccountDetails? AccountDetails { get; }

    /// <summary>Whether the player's session has held since the start; once one has expired, ask <see cref="WhenLoggedIn"/>.</summary>
    bool IsLoggedIn { get; }

    /// <summary>Why the last login failed; none after a success.</summary>
    LoginError? LastLoginError { get; }

    /// <summary>Signs the player in unless he is, or waits for the login that is under way. It ends in any case.</summary>
    /// <param name="method">A login to add to his account of the identity service.</param>
    Task<Result<LoginError>> Login(AuthenticationMethod? method = null);

    /// <summary>Gets a new session for the player who is signed in.</summary>
    Task<Result<LoginError>> RefreshLogin();

    Task<Result> Logout();

    /// <summary>Calls back, once and on the main thread, when the player is signed in or cannot be.</summary>
    /// <param name="invokeImmediatelyOnPreviousLoginError">Whether the failure of the last login is an answer, or only the end of a next one.</param>
    /// <returns>Whether an answer is there or on its way.</returns>
    bool WhenLoggedIn(Action<Result<LoginError>>? action, bool invokeImmediatelyOnPreviousLoginError);
}
