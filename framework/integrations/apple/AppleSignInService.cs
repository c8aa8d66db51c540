/*
 * Runs Sign in with Apple against the platform's own interface. Initialize must come before Login,
 * because it fetches the platform object and creates the updater that drives its callbacks. Login
 * tries a quick login first and falls back to the full one; a result then ends in HandleCredential
 * or HandleError. These two save the bound flag and raise the events, and a success also replaces
 * the user held in memory. The transfer requests share the user and persistency services injected
 * here.
 */
using System.Security.Cryptography;
using Nexo;
using Outside;
using Outside.Apple;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <inheritdoc cref="IAppleSignInService"/>
public partial class AppleSignInService : AbstractService, IAppleSignInService
{
    /// <summary>
    /// VSignInWithAppleWrapperNexo uses the same key, so both implementations read and write one
    /// stored flag. With a different key, players who are already bound would appear unbound.
    /// </summary>
    internal const string AppleBoundKey = "appleBound";

    /// <summary>
    /// ToInternalError maps the same code to Canceled: 1001 - 1000 = 1.
    /// </summary>
    private const int CanceledErrorCode = 1001;
    private const string AuthorizationErrorDomain = "com.apple.AuthenticationServices.AuthorizationError";

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    private IAppleSignInPlatform? _platform;
    private AppleSignInServiceUpdater? _updater;
    /// <summary>
    /// Set by a successful login and held in memory only. After a restart it is null until the next
    /// login, even if IsBound returns true. Logout and revocation leave it in place.
    /// </summary>
    private AppleUser? _self;

    public event EventHandler<AppleSignInLoginEventArgs>? OnLoggedIn;

    public event EventHandler<AppleSignInErrorEventArgs>? OnError;

    public event EventHandler? OnLoggedOut;

    public event EventHandler? OnInitComplete;

    public event EventHandler? OnCredentialsRevoked;

    private IAppleSignInPlatform Platform =>
        _platform ?? throw new InvalidOperationException("Sign in with Apple is not initialised. Call Initialize() first.");

    /// <summary>
    /// The transfer requests use the adapter without a null check, so Awake must run before them.
    /// </summary>
    public void Awake() => _migrationAdapter = new PublisherMigrationServiceAdapter();

    public void Start()
    {
    }

    public void Destroy() => _updater?.Destroy();

    public void Initialize()
    {
        logger.Debug("Initialising...");
        _platform = PlatformServices.AppleSignIn;
        if (_platform.IsSupported)
        {
            _platform.SetRevokedCallback(HandleRevoked);
        }

        // If Initialize is called again, the earlier updater must go, or two of them would update
        // the platform in each frame.
        _updater?.Destroy();
        _updater = SceneObject.Create("_vrel_apple_adapter").Add<AppleSignInServiceUpdater>();
        _updater.Init(_platform);
        logger.Debug("Init Complete");
        // Raised before Initialize returns, so handlers must be attached before the call.
        OnInitComplete?.Invoke(this, EventArgs.Empty);
    }

    public void Login() => Login(null, null);

    /// <summary>
    /// Tries to sign the player in with their existing credentials. If this fails, starts the full login, unless they cancelled.
    /// </summary>
    /// <param name="failure">Receives whether the player cancelled the login.</param>
    public void Login(Action? success, Action<bool>? failure)
    {
        logger.Debug("Quick Login Started");
        // The callback captures the state, so that HandleCredential can compare it with the one in
        // the response. The nonce is only handed to the platform.
        var (nonce, state) = GetNonceAndState();
        Platform.QuickLogin(nonce, state, credential => HandleCredential("Quick Login", state, credential, success), HandleQuickLoginError);

        void HandleQuickLoginError(AppleError error)
        {
            LogError("Quick Login Error", error);

            // An error with the same code but with a reason was not caused by the player.
            var isCanceled = error is { Code: CanceledErrorCode, Domain: AuthorizationErrorDomain }
                && string.IsNullOrEmpty(error.LocalizedFailureReason);
            // Neither the failure callback nor HandleError runs on this path. The full login
            // reports its own outcome, so the caller does not hear of a failure that may still
            // turn into a success.
            if (!isCanceled)
            {
                StartFullLogin(success, failure);
                return;
            }

            failure?.Invoke(isCanceled);
            HandleError(error.Code);
        }
    }

    public void Logout() => Logout(null, null);

    public void Logout(Action? success, Action? failure)
    {
        logger.Debug("Logout");
        // Signs out locally: the flag is cleared, nothing is sent to the platform, and the failure
        // callback is not used.
        SaveBoundState(isBound: false);
        OnLoggedOut?.Invoke(this, EventArgs.Empty);
        success?.Invoke();
    }

    public void GetIdCredentialState() => GetIdCredentialState(null, null);

    public void GetIdCredentialState(Action<CredentialState>? success, Action? failure)
    {
        logger.Debug("GetIdCredentialState UserID: " + _self?.UserId);
        // Without a user in memory there is no ID to ask about, so the call fails at once. This
        // check comes before the use of Platform, which throws if Initialize has not run.
        if (string.IsNullOrEmpty(_self?.UserId))
        {
            failure?.Invoke();
            return;
        }

        Platform.GetCredentialState(_self.UserId, state => success?.Invoke(state), _ => failure?.Invoke());
    }

    public bool IsBound() => _persistencyService!.GetBool(AppleBoundKey, false);

    /// <summary>
    /// Asks the platform services directly instead of the Platform property, so it also works
    /// before Initialize.
    /// </summary>
    public bool IsSupported() => PlatformServices.AppleSignIn.IsSupported;

    public AppleUser? GetMe() => _self;

    /// <summary>
    /// Creates random values that cannot be guessed, so that the response to another login is not accepted for this login.
    /// </summary>
    private static (string Nonce, string State) GetNonceAndState() =>
        ("VX_SNS_NONCE_" + CreateRandomDigits(), "VX_SNS_STATE_" + CreateRandomDigits());

    /// <summary>
    /// 39 decimal digits from a cryptographic generator give about 129 bits of randomness.
    /// </summary>
    private static string CreateRandomDigits() => RandomNumberGenerator.GetString("0123456789", 39);

    /// <param name="onFailure">Receives whether the player cancelled the login.</param>
    private void StartFullLogin(Action? onSuccess, Action<bool>? onFailure)
    {
        logger.Debug("Login Started");
        // The second request gets fresh values, and its callback checks the response against this
        // state, not against that of the quick login.
        var (nonce, state) = GetNonceAndState();
        Platform.Login(
            AppleLoginOptions.IncludeFullName | AppleLoginOptions.IncludeEmail,
            nonce,
            state,
            credential => HandleCredential("Login", state, credential, onSuccess),
            error =>
            {
                var isCanceled = error.Code == CanceledErrorCode;
                // The caller's callback runs before HandleError clears the bound flag and raises
                // OnError, so IsBound can still return the earlier value inside it.
                onFailure?.Invoke(isCanceled);
                HandleError(error.Code);
                LogError("Login Error", error);
            });
    }

    /// <summary>Completes a login. If the credentials belong to another login, ignores them and calls no callback.</summary>
    private void HandleCredential(string loginName, string state, AppleCredential credential, Action? onSuccess)
    {
        // A credential of another type becomes null here and is then ignored like one with the
        // wrong state.
        var idCredential = credential as AppleIdCredential;
        if (idCredential == null || idCredential.State != state)
        {
            logger.Debug($"State is not valid that received by {loginName}. State: {idCredential?.State}");
            return;
        }

        // The user is set before the callback, so GetMe is up to date inside it. The bound flag is
        // saved only afterwards, but before OnLoggedIn, whose handlers can rely on both.
        _self = AppleUser.FromCredential(idCredential);
        onSuccess?.Invoke();
        logger.Debug("Login Complete");
        SaveBoundState(isBound: true);
        OnLoggedIn?.Invoke(this, new AppleSignInLoginEventArgs(idCredential));
        logger.Debug(loginName + " Success");
    }

    private void HandleError(int code)
    {
        logger.Error("There was an error in Apple Adapter Service");
        // A failed or cancelled login also unbinds a player who was bound before it.
        SaveBoundState(isBound: false);
        OnError?.Invoke(this, new AppleSignInErrorEventArgs(code.ToInternalError()));
    }

    private void HandleRevoked(string reason)
    {
        logger.Error("Credentials have been revoked, login again");
        // Cleared before the event, so that handlers already see IsBound return false.
        SaveBoundState(isBound: false);
        OnCredentialsRevoked?.Invoke(this, EventArgs.Empty);
    }

    private void SaveBoundState(bool isBound) => _persistencyService!.SetBool(AppleBoundKey, isBound, flush: false);

    private void LogError(string message, AppleError error) => logger.Debug(
        message + ": {0} {1} {2} {3}", error.LocalizedDescription, error.Code, error.Domain, error.LocalizedFailureReason);
}
