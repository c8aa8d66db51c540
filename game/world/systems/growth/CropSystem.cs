using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Advances the growth of all crops.</summary>
public sealed class CropSystem : IPoolSystem, IExecuteSystem
{
    private Group _cropGroup = null!;

    public void SetPool(Pool pool) => _cropGroup = pool.GetGroup(GameMatcher.Crop);

    public void Execute()
    {
        var passedTime = FarmTime.DeltaTime;
        if (passedTime <= 0)
        {
            return;
        }

        foreach (var entity in _cropGroup.Entities)
        {
            AddTime(entity, passedTime);
        }
    }

    /// <summary>Advances a crop by the time of one frame, in seconds. Adds at most one yield, and discards any time beyond it.</summary>
    public void AddTime(Entity entity, float seconds)
    {
        var crop = entity.crop.data;
        var config = CropUtils.GetCropConfig(crop);
        var isSeed = crop.level == 1;
        var isGrowing = isSeed || crop.fruitAmount < config.capacity[crop.level - 1];
        var isYieldReady = crop.timer + seconds > config.yieldInterval[crop.level - 1];
        if (isYieldReady)
        {
            CompleteYield(entity, isGrowing);
            if (UiUtils.Crop.GetCurrentCrop() == entity)
            {
                UiUtils.Crop.UpdateItemInfoPanel();
            }
        }
        else if (isGrowing)
        {
            crop.timer += seconds;
            if (UiUtils.Crop.GetCurrentCrop() == entity)
            {
                UiUtils.Crop.UpdateItemInfoPanelTimer();
            }
        }
    }

    private static void CompleteYield(Entity entity, bool isGrowing)
    {
        if (entity.crop.data.level == 1)
        {
            CropUtils.UpgradeSeedToPlant(entity);
        }
        else if (isGrowing)
        {
            CropUtils.CompleteYieldForCrop(entity);
        }
    }
}
