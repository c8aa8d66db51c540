using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>The social network of the player's friends.</summary>
public interface IFacebook
{
    void Initialize();
}

public interface IFacebookService : IService, IFacebook;

/// <summary>No network can be reached on this platform.</summary>
public class FacebookService(string[]? readPermissions, string[]? publishPermissions, bool disableLimitedLogin) : AbstractService, IFacebookService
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

    public void Initialize() => logger.Debug(
        "No sign-in: {0} rights to read, {1} to publish, limited login {2}",
        readPermissions?.Length ?? 0,
        publishPermissions?.Length ?? 0,
        !disableLimitedLogin);
}
