using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Provides the publisher's SDK, and signs the player in to the publisher's services.</summary>
public interface IQdkService : IService
{
    /// <summary>The publisher's SDK, or null if the service has not started or the SDK could not be built.</summary>
    Quenza.Core.Qdk? Qdk { get; }

    /// <summary>Whether the studio signs the player in instead of the identity service, because the player has only a studio ID.</summary>
    bool ShouldUseLegacyAuthentication { get; }

    /// <summary>The player's identity service account.</summary>
    AccountDetails? AccountDetails { get; }

    /// <summary>Whether the player is signed in. Always false after a session has expired, until the game restarts.</summary>
    /// <remarks>After a session has expired, use <see cref="WhenLoggedIn"/> instead.</remarks>
    bool IsLoggedIn { get; }

    /// <summary>The error of the last login, or null if it succeeded.</summary>
    /// <remarks>Renewing a session with the identity service does not change this value.</remarks>
    LoginError? LastLoginError { get; }

    /// <summary>Signs the player in. Completes immediately if they are signed in, and waits for a login that is already running.</summary>
    /// <param name="method">A login method to add to the player's identity service account.</param>
    Task<Result<LoginError>> Login(AuthenticationMethod? method = null);

    /// <summary>Requests a new session for the current player.</summary>
    Task<Result<LoginError>> RefreshLogin();

    Task<Result> Logout();

    /// <summary>
    /// Calls back once, on the main thread, when the player has been signed in or the login has failed. Returns false if the callback must
    /// wait for a login that has not started yet.
    /// </summary>
    /// <param name="invokeImmediatelyOnPreviousLoginError">
    /// Whether to report the failure of the last login immediately, instead of waiting for the next login.
    /// </param>
    bool WhenLoggedIn(Action<Result<LoginError>>? action, bool invokeImmediatelyOnPreviousLoginError);
}
