using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Sells or destroys what the player gave up.</summary>
public sealed class ComposterSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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
