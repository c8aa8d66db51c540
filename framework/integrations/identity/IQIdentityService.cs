using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Signs players in with the publisher's identity service. Those who have only the studio's id are signed in by <see cref="IQdkService"/>, until
/// they are brought over. Main thread only.
/// </summary>
public interface IQIdentityService : IService
{
    /// <summary>Raised once, when players can sign in.</summary>
    event EventHandler? OnInitialized;

    /// <summary>Raised when the player was brought over, so that he signs in here from now on.</summary>
    event EventHandler? OnLegacyFlowUsageStateChanged;

    /// <summary>Raised at the end of an attempt to bring the player over, with whether it succeeded.</summary>
    event EventHandler<bool>? OnMigrationCompleted;

    bool IsInitialized { get; }

    /// <summary>Whether the player has only the studio's id and does not sign in here.</summary>
    bool ShouldUseLegacyAuthentication { get; }

    bool IsLoggedIn { get; }

    AccountDetails? AccountDetails { get; }

    void SetQdkService(IQdkService service);

    void Initialize();

    /// <param name="method">A login to add to the player's account; without one he is signed in as before.</param>
    Task<Result<LoginError>> Login(AuthenticationMethod? method = null);

    Task<Result<LoginError>> RefreshLogin();

    Task<Result> Logout();

    /// <summary>Runs an action once players can sign in.</summary>
    /// <returns>Whether it has run already.</returns>
    bool WhenInitialized(Action? onInitialized);

    Task WhenInitializedAsync();

    /// <summary>Runs an action with the end of the attempt to bring the player over.</summary>
    /// <returns>Whether it has run already.</returns>
    bool WhenMigrationCompleted(Action<bool>? onMigrated);
}
