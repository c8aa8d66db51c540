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

    /// <summary>
    /// Advances a crop by the duration of one frame, in seconds. A plant bears fruit at most once per call, and any time that is left over
    /// is discarded.
    /// </summary>
    public void AddTime(Entity entity, float seconds)
    {
        const int SeedLevel = 1;
        var crop = entity.crop.data;
        var config = CropUtils.GetCropConfig(crop);
        var isSeed = crop.level == SeedLevel;
        var isFull = !isSeed && crop.fruitAmount >= config.capacity[crop.level - 1];
        var isYieldReady = crop.timer + seconds > config.yieldInterval[crop.level - 1];

        // A full plant waits for the harvest and does not accumulate time. If its interval is already over, only the info panel is updated.
        if (isFull && !isYieldReady)
        {
            return;
        }

        if (!isYieldReady)
        {
            crop.timer += seconds;
        }
        else if (isSeed)
        {
            CropUtils.UpgradeSeedToPlant(entity);
        }
        else if (!isFull)
        {
            CropUtils.CompleteYieldForCrop(entity);
        }

        if (UiUtils.Crop.GetCurrentCrop() == entity)
        {
            UpdateInfoPanel(isYieldReady);
        }
    }

    private static void UpdateInfoPanel(bool isYieldReady)
    {
        if (isYieldReady)
        {
            UiUtils.Crop.UpdateItemInfoPanel();
        }
        else
        {
            UiUtils.Crop.UpdateItemInfoPanelTimer();
        }
    }
}
