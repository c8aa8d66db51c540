using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Runs the production boost down.</summary>
public sealed class HarvestAccelerateSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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

    public void AddAccelerateTime(float timeDiff)
    {
    }
}
