/*
 * Connects the framework's service life cycle to QidServiceInternal, which finds, stores and
 * announces the player's ID. Start supplies the API, user and persistence services, while the
 * caller supplies the other two through the setters. Initialize has to follow all of these,
 * because it validates them before it subscribes to the identity service.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Qdk;

public class QidService : AbstractService, IQidService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    private readonly QidServiceInternal _internal = new();

    /// <summary>
    /// Handlers are attached directly to the internal object, so the sender they receive is that
    /// object and not this service.
    /// </summary>
    public event EventHandler<QidChangedEventArgs>? OnChanged
    {
        add => _internal.OnChanged += value;
        remove => _internal.OnChanged -= value;
    }

    public void Awake()
    {
    }

    public void Start()
    {
        // The cast is needed because the internal object takes the concrete QApiService, so a
        // different IQApiService implementation would throw here.
        _internal.SetQApiService((QApiService)ServiceUtils.LoadDependency<IQApiService, QApiService>());
        _internal.SetUserService(_userService!);
        _internal.SetPersistencyService(_persistencyService!);
    }

    public void Destroy()
    {
    }

    public void SetQdkService(IQdkService qdkService) => _internal.SetQdkService(qdkService);

    public void SetQIdentityService(IQIdentityService qIdentityService) => _internal.SetQIdentityService(qIdentityService);

    public void Initialize() => _internal.Initialize();

    public void Get(Action<string>? success, Action? error) => _internal.Get(success, error);

    public Task<string?> GetAsync() => TaskCallbacks.AsTask<string>(Get);

    public string? GetPersistedQid() => _internal.GetPersistedQid();
}
