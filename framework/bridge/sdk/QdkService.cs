using Quenza.Authentication;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Makes the publisher's SDK available as one of the studio's services.</summary>
public class QdkService : AbstractService, IQdkService
{
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistenceService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    private readonly QdkServiceInternal _internal;

    public QdkService() => _internal = new QdkServiceInternal(this);

    public Quenza.Core.Qdk? Qdk => _internal.Qdk;

    public bool ShouldUseLegacyAuthentication => _internal.Session.UsesLegacyAuthentication;

    public AccountDetails? AccountDetails => _internal.Session.AccountDetails;

    public bool IsLoggedIn => _internal.Session.IsLoggedIn;

    public LoginError? LastLoginError => _internal.Session.LastLoginError;

    public Task<Result<LoginError>> Login(AuthenticationMethod? method = null) => _internal.Session.Login(method);

    public Task<Result<LoginError>> RefreshLogin() => _internal.Session.RefreshLogin();

    public Task<Result> Logout() => _internal.Session.Logout();

    public bool WhenLoggedIn(Action<Result<LoginError>>? action, bool invokeImmediatelyOnPreviousLoginError) =>
        _internal.Session.WhenLoggedIn(action, invokeImmediatelyOnPreviousLoginError);

    public void Awake()
    {
    }

    public void Start()
    {
        _internal.SetContext(Settings.GetInstance());
        _internal.SetPersistencyService(_persistenceService);
        _internal.SetUserService(_userService);
        _internal.Initialize();
    }

    public void Destroy()
    {
    }
}
