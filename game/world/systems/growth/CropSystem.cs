using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets crops grow.</summary>
public sealed class CropSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    public void SetPool(Pool pool)
    {
    }

    public void Initialize()
    {
    }

    public void Execute()
    {
    }

    public void AddTime(Entity e, float timeDiff)
    {
    }
}
