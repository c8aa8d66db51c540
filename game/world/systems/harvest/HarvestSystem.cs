using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public delegate void HarvestEventHandler();

/// <summary>Collects the fruit and products of all items that the player has touched with the harvester.</summary>
public sealed class HarvestSystem : IPoolSystem, IExecuteSystem
{
    private Group _harvestedGroup = null!;

    static HarvestSystem() => StaticState.OnReset(static () => OnHarvest = null);

    /// <summary>Raised once for each item that the player has touched with the harvester, even if there was nothing to collect.</summary>
    public static event HarvestEventHandler? OnHarvest;

    public void SetPool(Pool pool) => _harvestedGroup = pool.GetGroup(GameMatcher.Harvest);

    public void Execute()
    {
        foreach (var entity in _harvestedGroup.Entities)
        {
            if (entity.hasCrop)
            {
                CropUtils.HarvestCrop(entity);
            }
            else if (entity.hasBuilding)
            {
                BuildingUtils.CollectProducts(entity);
            }
            else if (entity.hasAnimal)
            {
                AnimalUtils.CollectProducts(entity);
            }

            entity.isHarvest = false;
            OnHarvest?.Invoke();
        }
    }
}
