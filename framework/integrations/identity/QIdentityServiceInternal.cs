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

/// <summary>Signs players in through the publisher's SDK, which also owns the current account.</summary>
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

    public QIdentityMigrator Migrator => _migrator ?? throw new InvalidOperationException("The identity service is not initialized yet.");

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
        var environment = GetSetting(QIdentityServiceConsts.Context.KeyPallixEnvironment, QIdentityServiceConsts.DefaultPallixEnvironment);
        Logger.Debug("Pallix Environment = {0}", environment);
        _migrator = new QIdentityMigrator(
            GetSetting(QIdentityServiceConsts.Context.KeyVApiAppSecret, ""), environment, _qdkService, _persistencyService!, _userService!, _context!);
        _migrator.SetNotifier(GetSetting<QIdentityNotifier?>(QIdentityServiceConsts.Context.KeyBridgeAuthInfo, null));
        _migrator.Initialize();
        if (!_migrator.IsApplied && !_migrator.IsQIdentityUser)
        {
            if (_migrator.IsMigrationNeeded)
            {
                Logger.Debug("QIS Migration needed for this user but it will depend on Pallix response to run migration.");
                _migrator.MigrateIfEligible();
            }
            else
            {
                Logger.Debug("QIS Migration is not needed for this user.");
            }
        }

        if (!IsInitialized)
        {
            Logger.Debug($"{nameof(QIdentityServiceInternal)} initialized.");
            IsInitialized = true;
            foreach (var listener in Delegate.EnumerateInvocationList(OnInitialized))
            {
                Guard.Run(() => listener(this, EventArgs.Empty));
            }
        }
    }

    public bool WhenInitialized(Action? onInitialized)
    {
        if (IsInitialized)
        {
            onInitialized?.Invoke();
            return true;
        }

        OnInitialized += Once;
        return false;

        void Once(object? sender, EventArgs args)
        {
            OnInitialized -= Once;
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

        if (Refuses())
        {
            return Result<LoginError>.Error(LoginError.Unknown);
        }

        if (method is { } wanted)
        {
            Logger.Debug("Trying to login with method: {0}", wanted);
            return ToLoginResult(await _authenticationFlow!.Attach(wanted));
        }

        Logger.Debug("Trying to login without a method.");
        return ToLoginResult(await AutomaticLogin.Run(() => CompleteAutomaticLogin(_authenticationFlow!.Login(true))));
    }

    public async Task<Result<LoginError>> RefreshLogin()
    {
        if (!IsInitialized)
        {
            Logger.Error("Cannot call RefreshLogin() before initialization.");
            return Result<LoginError>.Error(LoginError.Unknown);
        }

        return Refuses()
            ? Result<LoginError>.Error(LoginError.Unknown)
            : ToLoginResult(await AutomaticLogin.Run(() => CompleteAutomaticLogin(_authenticationFlow!.RefreshLogin())));
    }

    public async Task<Result> Logout()
    {
        if (!IsInitialized || Migrator.ShouldUseLegacyFlow)
        {
            Logger.Error(IsInitialized ? "Cannot use QIdentity logout without a migration." : "Cannot call Logout() before initialization.");
            return Result.Error(null);
        }

        var result = await _authenticationFlow!.Logout(false);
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

    private T GetSetting<T>(string key, T fallback)
    {
        if (_context!.TryGet<T>(QIdentityServiceConsts.Context.Name, key, out var value, out var reason))
        {
            return value;
        }

        Logger.Warn(reason);
        return fallback;
    }

    private bool Refuses()
    {
        if (Migrator.ShouldUseLegacyFlow)
        {
            Logger.Error("Cannot use new login without a migration.");
        }

        return Migrator.ShouldUseLegacyFlow;
    }

    /// <summary>Who has signed in himself meanwhile is signed in, whatever has become of this login. Who has signed out stays so.</summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> CompleteAutomaticLogin(Task<Result<AccountDetails, IdentityErrorInfo>> login)
    {
        var result = await RecoverFromInvalidToken(await login);
        return result.IsSuccessful || !AutomaticLogin.IsOutdated ? result
            : AccountDetails is { } chosen ? Result<AccountDetails, IdentityErrorInfo>.Success(chosen)
            : Result<AccountDetails, IdentityErrorInfo>.Error(new IdentityErrorInfo(IdentityError.SessionInvalid, IdentityErrorCategory.Login));
    }

    /// <summary>A token that is not accepted any more leaves what the installation itself was given, or the account would be lost for good.</summary>
    private async Task<Result<AccountDetails, IdentityErrorInfo>> RecoverFromInvalidToken(Result<AccountDetails, IdentityErrorInfo> result)
    {
        if (result.IsSuccessful
            || AutomaticLogin.IsOutdated
            || result.ErrorValue.IdentityError != IdentityError.AuthenticationTokenInvalid
            || _qdkService!.Qdk!.Get<AccountStoreBase>().GetLastUsedAccount()?.InstallCredentials is not { } credentials)
        {
            return result;
        }

        Logger.Warn("The player's token is not accepted any more. Trying the credentials of this installation.");
        return await _authenticationFlow!.RecoverAnonymousAccount(credentials);
    }

    private Result<LoginError> ToLoginResult(Result<AccountDetails, IdentityErrorInfo> result)
    {
        if (result.IsSuccessful)
        {
            Logger.Debug(
                $"Qid via QIS Login: {result.SuccessValue.GameAccount?.PlayerId}, Persisted Qid: {_persistencyService!.GetString(QidConstants.PersistencyQidKey, null)}");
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
