using Nexo;
using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Signs players in through the publisher's SDK, and provides their account.</summary>
internal sealed class QIdentityServiceInternal
{
    private static readonly Logger Logger = Logger.Factory.Create<QIdentityServiceInternal>();

    private IQdkService? _qdkService;
    private IUserService? _userService;
    private IPersistencyService? _persistencyService;
    private Settings? _context;
    private AuthenticationFlowBase? _authenticationFlow;
    private QIdentityMigrator? _migrator;

    public event EventHandler? OnInitialized;

    public bool IsInitialized { get; private set; }

    public AccountDetails? AccountDetails => _authenticationFlow?.Account;

    public QIdentityMigrator Migrator =>
        _migrator ?? throw new InvalidOperationException("The identity service is not initialised. Call Initialize() first.");

    public void SetQdkService(IQdkService service) => _qdkService = service;

    public void SetUserService(IUserService? userService) => _userService = userService;

    public void SetPersistencyService(IPersistencyService? persistencyService) => _persistencyService = persistencyService;

    public void SetContext(Settings context) => _context = context;

    public void Initialize()
    {
        ServiceUtils.CheckPreloadedDependency(_userService);
        ServiceUtils.CheckPreloadedDependency(_persistencyService);
        RequireDependency(_qdkService, nameof(IQdkService));
        RequireDependency(_context, "Context");

        _authenticationFlow = _qdkService!.Qdk!.Get<AuthenticationFlowBase>();
        _migrator = CreateMigrator();
        _migrator.Initialize();
        StartMigrationIfNeeded(_migrator);

        if (!IsInitialized)
        {
            Logger.Debug($"{nameof(QIdentityServiceInternal)} initialized.");
            IsInitialized = true;
            SafeInvoker.Raise(OnInitialized, this);
        }
    }

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenInitialized(Action? onInitialized)
    {
        if (IsInitialized)
        {
            onInitialized?.Invoke();
            return true;
        }

        OnInitialized += HandleInitialized;
        return false;

        void HandleInitialized(object? sender, EventArgs args)
        {
            OnInitialized -= HandleInitialized;
            onInitialized?.Invoke();
        }
    }

    public async Task<Result<LoginError>> Login(AuthenticationMethod? method)
    {
        if (!IsInitialized)
        {
            Logger.Error("Cannot call Login() before initialization.");
            return Result<LoginError>.Error(LoginError.Preconditions);
        }

        if (!IsNewLoginAvailable())
        {
            return Result<LoginError>.Error(LoginError.Unknown);
        }

        if (method != null)
        {
            Logger.Debug("Trying to login with method: {0}", method.Value);
            return LogAndConvertLoginResult(await _authenticationFlow!.Attach(method.Value));
        }

        Logger.Debug("Trying to login without a method.");
        var loginResult = await AutomaticLogin.Run(
            () => CompleteAutomaticLogin(_authenticationFlow!.Login(frictionlessRecoveryEnabled: true)));
        return LogAndConvertLoginResult(loginResult);
    }

    public async Task<Result<LoginError>> RefreshLogin()
    {
        if (!IsInitialized)
        {
            Logger.Error("Cannot call RefreshLogin() before initialization.");
            return Result<LoginError>.Error(LoginError.Unknown);
        }

        if (!IsNewLoginAvailable())
        {
            return Result<LoginError>.Error(LoginError.Unknown);
        }

        return LogAndConvertLoginResult(await AutomaticLogin.Run(() => CompleteAutomaticLogin(_authenticationFlow!.RefreshLogin())));
    }

    public async Task<Result> Logout()
    {
        if (!IsInitialized)
        {
            Logger.Error("Cannot call Logout() before initialization.");
            return Result.Error(null);
        }

        if (Migrator.ShouldUseLegacyFlow)
        {
            Logger.Error("Cannot use QIdentity logout without a migration.");
            return Result.Error(null);
        }

        var result = await _authenticationFlow!.Logout(allDevices: false);
        if (result.IsSuccessful)
        {
            Logger.Debug("Qdk Logout succeed.");
            return Result.Success();
        }

        Logger.Error("Qdk Logout has failed: {0}", result.ErrorInfo);
        return Result.Error(result.ErrorValue);
    }

    private static void RequireDependency(object? value, string name)
    {
        if (value == null)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.SdkNotConfiguredProperlyToRun, nameof(QIdentityServiceInternal), [name]);
        }
    }

    private static void StartMigrationIfNeeded(QIdentityMigrator migrator)
    {
        if (migrator.IsApplied || migrator.IsQIdentityUser)
        {
            return;
        }

        if (!migrator.IsMigrationNeeded)
        {
            Logger.Debug("QIS Migration is not needed for this user.");
            return;
        }

        Logger.Debug("QIS Migration needed for this user but it will depend on Pallix response to run migration.");
        migrator.MigrateIfEligible();
    }

    private QIdentityMigrator CreateMigrator()
    {
        var environment = GetSetting(QIdentityServiceConsts.Context.KeyPallixEnvironment, QIdentityServiceConsts.DefaultPallixEnvironment);
        Logger.Debug("Pallix Environment = {0}", environment);

        var appSecret = GetSetting(QIdentityServiceConsts.Context.KeyVApiAppSecret, "");
        var migrator = new QIdentityMigrator(appSecret, environment, _qdkService!, _persistencyService!, _userService!, _context!);
        migrator.SetNotifier(GetSetting<QIdentityNotifier?>(QIdentityServiceConsts.Context.KeyBridgeAuthInfo, null));
        return migrator;
    }

    /// <summary>Returns a game setting, or the default value if the game has not set it.</summary>
    private T GetSetting<T>(string key, T defaultValue)
    {
        if (_context!.TryGet<T>(QIdentityServiceConsts.Context.Name, key, out var value, out var errorMessage))
        {
            return value;
        }

        Logger.Warn(errorMessage);
        return defaultValue;
    }

    /// <summary>
    /// Returns whether the player can sign in with the identity service. Logs an error if their account has not been migrated.
    /// </summary>
    private bool IsNewLoginAvailable()
    {
        if (!Migrator.ShouldUseLegacyFlow)
        {
            return true;
        }

        Logger.Error("Cannot use new login without a migration.");
        return false;
    }

    /// <summary>
    /// Waits for an automatic login. If the player has signed in or out manually in the meantime, the result describes the current
    /// account instead.
    /// </summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> CompleteAutomaticLogin(Task<Result<AccountDetails, IdentityErrorInfo>> login)
    {
        var result = await RecoverFromInvalidToken(await login);
        if (result.IsSuccessful || !AutomaticLogin.HasAccountChangedSinceStart)
        {
            return result;
        }

        if (AccountDetails is { } currentAccount)
        {
            return Result<AccountDetails, IdentityErrorInfo>.Success(currentAccount);
        }

        var error = new IdentityErrorInfo(IdentityError.SessionInvalid, IdentityErrorCategory.Login);
        return Result<AccountDetails, IdentityErrorInfo>.Error(error);
    }

    /// <summary>
    /// If the player's token is no longer accepted, signs in with the credentials of this installation, so that the player does not lose
    /// their account permanently.
    /// </summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> RecoverFromInvalidToken(Result<AccountDetails, IdentityErrorInfo> result)
    {
        var isTokenInvalid = !result.IsSuccessful && result.ErrorValue.IdentityError == IdentityError.AuthenticationTokenInvalid;
        if (!isTokenInvalid || AutomaticLogin.HasAccountChangedSinceStart)
        {
            return result;
        }

        var credentials = _qdkService!.Qdk!.Get<AccountStoreBase>().GetLastUsedAccount()?.InstallCredentials;
        if (credentials == null)
        {
            return result;
        }

        Logger.Warn("The player's token is no longer accepted. Trying the credentials of this installation.");
        return await _authenticationFlow!.RecoverAnonymousAccount(credentials);
    }

    /// <summary>Logs the result of a login, and converts it to the result type of this service.</summary>
    private Result<LoginError> LogAndConvertLoginResult(Result<AccountDetails, IdentityErrorInfo> result)
    {
        if (result.IsSuccessful)
        {
            var qid = result.SuccessValue.GameAccount?.PlayerId;
            var storedQid = _persistencyService!.GetString(QidConstants.PersistencyQidKey, null);
            Logger.Debug($"Qid via QIS Login: {qid}, Persisted Qid: {storedQid}");
            return Result<LoginError>.Success();
        }

        var error = AuthenticationFlowUtils.ToLoginResult(result).ErrorValue.LoginError;
        var identityError = result.ErrorValue.IdentityError;
        Logger.Error(
            "Qdk login has failed: {0} - Login Error: {1} {2}, IdentityError: {3} {4}",
            result.ErrorInfo,
            (int)error,
            error,
            (int)identityError,
            identityError);
        return Result<LoginError>.Error(error);
    }
}
