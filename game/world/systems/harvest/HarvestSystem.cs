using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public delegate void HarvestEventHandler();

/// <summary>Collects the fruit and products of all items that the harvester has touched.</summary>
public sealed class HarvestSystem : IPoolSystem, IExecuteSystem
{
    private Group _touched = null!;

    static HarvestSystem() => ProcessState.OnReset(static () => OnHarvest = null);

    /// <summary>Raised once for each item that the harvester has touched, even if there was nothing to collect.</summary>
    public static event HarvestEventHandler? OnHarvest;

    public void SetPool(Pool pool) => _touched = pool.GetGroup(GameMatcher.Harvest);

    public void Execute()
    {
        foreach (var e in _touched.Entities)
        {
            if (e.hasCrop)
            {
                CropUtils.HarvestCrop(e);
            }
            else if (e.hasBuilding)
            {
                BuildingUtils.CollectProducts(e);
            }
            else if (e.hasAnimal)
            {
                AnimalUtils.CollectProducts(e);
            }

            e.isHarvest = false;
            OnHarvest?.Invoke();
        }
    }
}
