using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Advances the growth of all crops.</summary>
public sealed class CropSystem : IPoolSystem, IExecuteSystem
{
    private Group _crops = null!;

    public void SetPool(Pool pool) => _crops = pool.GetGroup(GameMatcher.Crop);

    public void Execute()
    {
        var passedTime = FarmTime.Passed;
        if (passedTime <= 0)
        {
            return;
        }

        foreach (var e in _crops.Entities)
        {
            AddTime(e, passedTime);
        }
    }

    /// <summary>Advances a crop by the time of one frame, in seconds. Adds at most one yield, and discards any time beyond it.</summary>
    public void AddTime(Entity e, float timeDiff)
    {
        var crop = e.crop.data;
        var config = CropUtils.GetCropConfig(crop);
        var isSeed = crop.level == 1;
        var isGrowing = isSeed || crop.fruitAmount < config.capacity[crop.level - 1];
        var isYieldReady = crop.timer + timeDiff > config.yieldInterval[crop.level - 1];
        if (isYieldReady)
        {
            Ripen(e, isGrowing);
            if (UiUtils.Crop.GetCurrentCrop() == e)
            {
                UiUtils.Crop.UpdateItemInfoPanel();
            }
        }
        else if (isGrowing)
        {
            crop.timer += timeDiff;
            if (UiUtils.Crop.GetCurrentCrop() == e)
            {
                UiUtils.Crop.UpdateItemInfoPanelTimer();
            }
        }
    }

    private static void Ripen(Entity e, bool isGrowing)
    {
        if (e.crop.data.level == 1)
        {
            CropUtils.UpgradeSeedToPlant(e);
        }
        else if (isGrowing)
        {
            CropUtils.CompleteYieldForCrop(e);
        }
    }
}
