using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Owns the publisher's SDK and the login.</summary>
public interface IQdkService : IService;

/// <summary>The publisher's web services.</summary>
public interface IQApiService : IService;

/// <summary>Tokens for the studio's proxy of the publisher's services.</summary>
public interface IQH4ProxyService : IService;

/// <summary>The publisher's identities.</summary>
public interface IQIdentityService : IService;

/// <summary>The publisher's player ids.</summary>
public interface IQidService : IService;

/// <summary>Loads the services of the publisher's side while it starts, so that later tiers find them.</summary>
public class QdkService : AbstractService, IQdkService
{
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    public void Awake()
    {
    }

    public void Start()
    {
        logger.Debug("Starting for user {0}, data at hand: {1}", _userService?.GetUserId(), _persistencyService != null);
        ServiceUtils.LoadDependency<IQApiService, QApiService>();
        ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>();
        ServiceUtils.LoadDependency<IQIdentityService, QIdentityService>();
        ServiceUtils.LoadDependency<IQidService, QidService>();
    }

    public void Destroy()
    {
    }
}

/// <summary>A service of the publisher's side that has no connection of its own yet.</summary>
public abstract class PublisherSideService : AbstractService, IService
{
    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}

public class QApiService : PublisherSideService, IQApiService;

public class QH4ProxyService : PublisherSideService, IQH4ProxyService;

public class QIdentityService : PublisherSideService, IQIdentityService;

public class QidService : PublisherSideService, IQidService;
