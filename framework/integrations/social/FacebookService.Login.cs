/*
 * Signs the player in and out, and decides between the standard and the limited login. Login first
 * fixes the login type and the permissions that go with it, then starts the request, whose result
 * ends in HandleLoginCompleted or HandleLoginFailed. HandleInitCompleted takes the same path at
 * startup, for a session that still exists or for a bound player who has to sign in again. The
 * stored bound flag and login type outlast a run of the game, and a logout resets both.
 */
using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <content>Signs the player in and out.</content>
public partial class FacebookService
{
    private static readonly string[] LimitedLoginAllowedPermissions = ["gaming_profile", "gaming_user_picture", "email", "public_profile"];

    /// <summary>
    /// The permissions as configured. The current lists below are derived from them by
    /// ChooseLoginType and are empty until it has run.
    /// </summary>
    private readonly string[]? _readPermissions;
    private readonly string[]? _publishPermissions;
    private readonly bool _disableLimitedLogin;
    private string[] _currentReadPermissions = [];
    private string[] _currentPublishPermissions = [];
    private bool _requiresLimitedLogin;

    /// <summary>Whether the type of login has been chosen. The chosen type then stays the same until the player signs out.</summary>
    private bool _isLoginTypeChosen;

    private FacebookLoginType StoredLoginType => (FacebookLoginType)_persistencyService.GetInt(FacebookServiceConsts.LoginTypeKey, 0);

    /// <summary>
    /// A stored login type takes precedence. With StandardLogin stored, the result is false even if
    /// the player has since refused tracking. The tracking choice and the switch that disables
    /// limited login count only while no type is stored.
    /// </summary>
    public bool IsLimitedLoginActive() => StoredLoginType switch
    {
        FacebookLoginType.LimitedLogin => true,
        FacebookLoginType.StandardLogin => false,
        _ => _requiresLimitedLogin && !_disableLimitedLogin,
    };

    public void Login() => Login(null, null);

    public void Login(Action? success, Action<LoginFailureReason>? failure)
    {
        if (SunsetActivation.IsPhase2)
        {
            failure?.Invoke(LoginFailureReason.Sunset);
            return;
        }

        if (!FacebookSdk.IsInitialized)
        {
            // Neither callback is called. After the initialization, players who were signed in before are signed in again.
            logger.Debug("Not yet initialized. Will init again!");
            InitializeNetwork();
            return;
        }

        // Must come before the request, because it fills the permissions and settles the login
        // type that are passed on below.
        ChooseLoginType();
        logger.Debug("Login in progress...");

        // The constructor starts the login.
        _ = new LoginWithReadPermissions(
            _currentReadPermissions,
            IsLimitedLoginActive(),
            () =>
            {
                // Updates the service and raises its event first, so the caller's callback finds
                // the new state in place.
                HandleLoginCompleted();
                success?.Invoke();
            },
            (reason, error) =>
            {
                HandleLoginFailed(reason, error);
                failure?.Invoke(reason);
            });
    }

    public void Logout() => Logout(null, null);

    public void Logout(Action? success, Action? failure)
    {
        // After the online services have been shut down permanently, nothing is sent to servers, so the player cannot sign out.
        if (SunsetActivation.IsPhase2)
        {
            failure?.Invoke();
            return;
        }

        logger.Debug("Logout in progress...");
        try
        {
            FacebookSdk.LogOut();
        }
        catch (Exception e)
        {
            logger.Error("Facebook logout call got unexpected exception: {0}", e.Message);
            // The bound flag and the login type stay as they were, because HandleLogoutCompleted
            // is skipped.
            failure?.Invoke();
            return;
        }

        HandleLogoutCompleted();
        success?.Invoke();
    }

    private void HandleInitCompleted()
    {
        logger.Debug("Init completed");
        SafeInvoker.Run(() => OnInitComplete?.Invoke(this, EventArgs.Empty));
        logger.Debug("Signaling Facebook for detecting LDU is required or not and allowing to enabling it accordingly.");
        // A failure here is only logged, so that the player can still be signed in.
        try
        {
            // Zeros let the network determine the player's country and state.
            FacebookSdk.SetDataOptions(["LDU"], country: 0, state: 0);
        }
        catch (Exception e)
        {
            logger.Error("Enabling Limited Data Usage result in failure: " + e.Message);
        }

        // A session from an earlier run counts as a login, so OnLoggedIn is also raised at startup
        // without a call of Login.
        if (IsLoggedIn())
        {
            HandleLoginCompleted();
            return;
        }

        logger.Debug("User is not logged in");
        // Signs a bound player in again when no session is left, but does not try while the device
        // is offline.
        if (IsBound() && Reachability.IsOnline)
        {
            logger.Debug("Will login");
            Login();
        }
    }

    private void HandleLoginCompleted()
    {
        // Exceptions from OnLoggedIn handlers end here, so Login still calls its success callback.
        // The profile is not loaded in that case, because that step comes after the event.
        try
        {
            logger.Debug("Login complete");
            // If the same user signs in again, the loaded profile and friends remain available
            // until newer ones arrive.
            if (_self?.Id != GetUserId())
            {
                // The profile and the friends belong to the previous user.
                _self = null;
                _friends = null;
            }

            // Stays true until a logout completes. A failed login does not clear it.
            _persistencyService.SetBool(FacebookServiceConsts.BoundKey, true, flush: true);
            OnLoggedIn?.Invoke(this, new FacebookLoginEventArgs(GetCurrentToken()));
            if (HasPermissions(FacebookServiceConsts.PublicProfilePermission))
            {
                LoadSelfAndFriends();
            }
        }
        catch (Exception e)
        {
            logger.Error("Facebook Login Completed event got unexpected exception: {0}", e.Message);
        }
    }

    private void HandleLogoutCompleted()
    {
        // Not flushed on its own, because the next write flushes.
        _persistencyService.SetBool(FacebookServiceConsts.BoundKey, false, flush: false);
        _persistencyService.SetInt(FacebookServiceConsts.LoginTypeKey, (int)FacebookLoginType.Undetermined, flush: true);
        // Otherwise ChooseLoginType would return early at the next login and keep the old
        // permissions and tracking choice.
        _isLoginTypeChosen = false;
        OnLoggedOut?.Invoke(this, EventArgs.Empty);
    }

    private void HandleLoginFailed(LoginFailureReason reason, string? error)
    {
        try
        {
            logger.Warn(
                "Facebook failed to log in. failure reason: {0}. Has read permissions: {1}. Error Message: {2}",
                reason,
                _currentReadPermissions.Length > 0 ? "YES" : "NO",
                error);
            OnLoginFailed?.Invoke(this, new FacebookLoginErrorEventArgs(reason, error));
        }
        catch (Exception e)
        {
            logger.Error("Facebook Login Failed event got unexpected exception: {0}", e.Message);
        }
    }

    /// <summary>
    /// Chooses between the standard and the limited login. Players who do not allow tracking on their device get the limited login.
    /// </summary>
    private void ChooseLoginType()
    {
        if (_isLoginTypeChosen)
        {
            return;
        }

        var complianceService = ServiceLocator.Instance.GetService<IKRVNCoreComplianceService>();
        // Must be set before the permissions are filtered, because FilterPermissions asks
        // IsLimitedLoginActive, which may depend on this value.
        _requiresLimitedLogin = complianceService.IsAppleAppTrackingTransparencyConsentDeniedOrRestricted();
        _currentReadPermissions = FilterPermissions(_readPermissions);
        _currentPublishPermissions = FilterPermissions(_publishPermissions);

        var loginTypeName = IsLimitedLoginActive() ? "Limited" : "Standard";
        if (StoredLoginType != FacebookLoginType.Undetermined)
        {
            logger.Debug(loginTypeName + " Login is active due to previous session used it and logged in with it.");
        }

        logger.Debug($"Facebook will use {loginTypeName} Login.");
        _isLoginTypeChosen = true;
    }

    /// <summary>Returns the permissions that can be requested with the current type of login.</summary>
    private string[] FilterPermissions(string[]? permissions)
    {
        if (!IsLimitedLoginActive())
        {
            return permissions ?? [];
        }

        // With "email" and "user_birthday" requested, only "email" remains, and a warning names
        // the other. A null list gives an empty one.
        return Array.FindAll(permissions ?? [], permission =>
        {
            var isAllowed = LimitedLoginAllowedPermissions.Contains(permission);
            if (!isAllowed)
            {
                logger.Warn("{0} permission removed from your requesting list due to limited login", permission);
            }

            return isAllowed;
        });
    }

    /// <summary>
    /// Finds the answer in a different place for each login type: the access token after a standard
    /// login, the profile or the requested permissions after a limited one.
    /// </summary>
    private bool HasPermissions(string permission)
    {
        if (SunsetActivation.IsPhase2)
        {
            return false;
        }

        if (!IsLimitedLoginActive())
        {
            // Without a token the comparison with true turns null into false.
            return FacebookSdk.CurrentAccessToken?.Permissions.Contains(permission) == true;
        }

        if (permission == FacebookServiceConsts.PublicProfilePermission)
        {
            // A profile with a name is taken as proof that the public profile was granted.
            return !string.IsNullOrEmpty(FacebookSdk.CurrentProfile?.Name);
        }

        // After a limited login, Facebook does not report the granted permissions. Requested permissions are assumed to be granted.
        return _currentReadPermissions.Contains(permission) || _currentPublishPermissions.Contains(permission);
    }
}
