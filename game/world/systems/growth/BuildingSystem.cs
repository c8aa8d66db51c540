using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets time pass in the buildings.</summary>
public sealed class BuildingSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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
