using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Lets time pass in the animal pens.</summary>
public sealed class AnimalSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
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
