using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <inheritdoc/>
public class QIdentityService : AbstractService, IQIdentityService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    private readonly QIdentityServiceInternal _internal = new();

    public event EventHandler? OnInitialized
    {
        add => _internal.OnInitialized += value;
        remove => _internal.OnInitialized -= value;
    }

    public event EventHandler? OnLegacyFlowUsageStateChanged
    {
        add => _internal.Migrator.OnLegacyFlowUsageStateChanged += value;
        remove => _internal.Migrator.OnLegacyFlowUsageStateChanged -= value;
    }

    public event EventHandler<bool>? OnMigrationCompleted
    {
        add => _internal.Migrator.OnMigrationCompleted += value;
        remove => _internal.Migrator.OnMigrationCompleted -= value;
    }

    public bool IsInitialized => _internal.IsInitialized;

    public bool ShouldUseLegacyAuthentication => !_internal.IsInitialized || _internal.Migrator.ShouldUseLegacyFlow;

    public bool IsLoggedIn => _internal.AccountDetails != null;

    public AccountDetails? AccountDetails => _internal.AccountDetails;

    /// <summary>The object that migrates the player's account to the identity service, or null before <see cref="Initialize"/>.</summary>
    public QIdentityMigrator? Migrator => _internal.IsInitialized ? _internal.Migrator : null;

    public void SetQdkService(IQdkService service) => _internal.SetQdkService(service);

    public void Initialize() => _internal.Initialize();

    public Task<Result<LoginError>> Login(AuthenticationMethod? method = null) => _internal.Login(method);

    public Task<Result<LoginError>> RefreshLogin() => _internal.RefreshLogin();

    public Task<Result> Logout() => _internal.Logout();

    public bool WhenInitialized(Action? onInitialized) => _internal.WhenInitialized(onInitialized);

    public Task WhenInitializedAsync()
    {
        var initialized = new TaskCompletionSource();
        WhenInitialized(initialized.SetResult);
        return initialized.Task;
    }

    public bool WhenMigrationCompleted(Action<bool>? onMigrated) => _internal.Migrator.WhenMigrationCompleted(onMigrated);

    public void Awake()
    {
    }

    public void Start()
    {
        _internal.SetUserService(_userService);
        _internal.SetPersistencyService(_persistencyService);
        _internal.SetContext(Settings.GetInstance());
    }

    public void Destroy()
    {
    }
}
