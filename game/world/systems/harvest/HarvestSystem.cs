using Nexo.Entities;

namespace Vrelworks.Orchado;

public delegate void HarvestEventHandler();

/// <summary>Collects whatever the harvester has touched.</summary>
public sealed class HarvestSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    /// <summary>Raised once for each item that the harvester touched.</summary>
    public static event HarvestEventHandler? OnHarvest;

    public void SetPool(Pool pool)
    {
    }

    public void Initialize()
    {
    }

    public void Execute() => OnHarvest?.Invoke();
}
