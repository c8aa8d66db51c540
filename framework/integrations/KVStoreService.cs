/*
 * Stands in the service list as a key-value lookup that performs no lookup: its one action is to
 * log the user's ID in Awake.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.KVStore;

/// <summary>Looks values up at the studio's backend.</summary>
public interface IKVStoreService : IService;

public class KVStoreService : AbstractService, IKVStoreService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    /// <summary>
    /// Without a user service, the logged ID is null.
    /// </summary>
    public void Awake() => logger.Debug("Lookups for {0}", _userService?.GetUserId());

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}
