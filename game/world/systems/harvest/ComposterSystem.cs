using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Removes plants that the player has sold or destroyed with the info panel, and pays the player for the sold plants.</summary>
public sealed class ComposterSystem : IPoolSystem, IExecuteSystem
{
    private Group _compostGroup = null!;

    public void SetPool(Pool pool) => _compostGroup = pool.GetGroup(GameMatcher.Compost);

    public void Execute()
    {
        foreach (var entity in _compostGroup.Entities)
        {
            entity.isCompost = false;
            if (!entity.hasCrop)
            {
                DestroyItem(entity);
            }
            else if (entity.crop.data.level >= 1)
            {
                // Crops below level 1 have no price, so they are neither sold nor removed.
                CropUtils.SellCrop(entity, takeReward: true);
            }
        }
    }

    private static void DestroyItem(Entity entity)
    {
        if (entity.hasUnidentifiedCrop)
        {
            var crop = entity.unidentifiedCrop.data;
            AnalyticsUtils.SendEconEarnEvent("destroy", crop.id, crop.level, 0);
        }

        BoardItems.Remove(entity);
    }
}
