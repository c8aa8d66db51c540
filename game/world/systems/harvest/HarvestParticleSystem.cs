using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Gives harvest effects the look of their product.</summary>
public sealed class HarvestParticleSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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

}
