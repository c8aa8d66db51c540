using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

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
