using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Runs the seed boost down.</summary>
public sealed class SeedBostSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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

    public void AddSeedBoostTime(float timeDiff)
    {
    }
}
