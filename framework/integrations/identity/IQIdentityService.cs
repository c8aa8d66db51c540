using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Signs players in with the publisher's identity service. Players who have only a studio ID are signed in by <see cref="IQdkService"/>
/// until their account has been migrated. Must be called on the main thread.
/// </summary>
public interface IQIdentityService : IService
{
    /// <summary>Raised once, when players can sign in.</summary>
    event EventHandler? OnInitialized;

    /// <summary>Raised when the player's account has been migrated. From then on, the player signs in with this service.</summary>
    event EventHandler? OnLegacyFlowUsageStateChanged;

    /// <summary>
    /// Raised at the end of a migration, but not if the migration could not start. The argument is true if the migration succeeded.
    /// </summary>
    event EventHandler<bool>? OnMigrationCompleted;

    bool IsInitialized { get; }

    /// <summary>
    /// Whether the player must still sign in with <see cref="IQdkService"/>, because their account has not been migrated.
    /// </summary>
    bool ShouldUseLegacyAuthentication { get; }

    bool IsLoggedIn { get; }

    AccountDetails? AccountDetails { get; }

    void SetQdkService(IQdkService service);

    void Initialize();

    /// <param name="method">
    /// A login method to add to the player's account, or null to sign in with the stored account or, if there is none, a new one.
    /// </param>
    Task<Result<LoginError>> Login(AuthenticationMethod? method = null);

    Task<Result<LoginError>> RefreshLogin();

    Task<Result> Logout();

    /// <summary>Runs an action as soon as players can sign in. Returns whether the action has already run.</summary>
    bool WhenInitialized(Action? onInitialized);

    Task WhenInitializedAsync();

    /// <summary>
    /// Runs an action at the end of the migration, and passes true if the migration succeeded. The action never runs if the migration does
    /// not start. Returns whether the action has already run.
    /// </summary>
    bool WhenMigrationCompleted(Action<bool>? onMigrated);
}
