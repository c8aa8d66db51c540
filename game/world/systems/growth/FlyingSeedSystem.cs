using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets a seed drift through the farm now and then.</summary>
public sealed class FlyingSeedSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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
