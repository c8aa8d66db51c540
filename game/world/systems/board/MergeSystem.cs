using Nexo.Entities;

namespace Vrelworks.Orchado;

public delegate void MergeEventHandler();

/// <summary>Merges two items into one of the next level, and collects the products of both.</summary>
public sealed class MergeSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private Pool _pool = null!;
    private Group mergeGroup = null!;

    static MergeSystem() => Nexo.StaticState.OnReset(static () => OnMerge = null);

    /// <summary>Raised after crops or unidentified crops were merged.</summary>
    public static event MergeEventHandler? OnMerge;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize() => mergeGroup = _pool.GetGroup(GameMatcher.Merge);

    public void Execute()
    {
        if (mergeGroup.Count > 0)
        {
            Array.ForEach(mergeGroup.Entities, Merge);
        }
    }

    /// <summary>Plays the sound and the visual effect of a merge.</summary>
    public void CreateMergeEffect(Entity entity)
    {
        var sound = GetMergeSound(entity);
        if (sound != null)
        {
            GameServices.PlayEffect(sound);
        }

        _pool.CreateEntity().AddPosition(entity.position.value).AddPrefab("Merge").IsParticle(true);
    }

    private void Merge(Entity dropped)
    {
        var target = dropped.merge.otherEntity;
        dropped.RemoveMerge();
        if (dropped.hasBuilding)
        {
            MergeBuildings(target, dropped);
        }
        else if (dropped.hasAnimal)
        {
            MergeAnimals(target, dropped);
        }
        else
        {
            MergeCrops(target, dropped);
        }

        CreateMergeEffect(target);
        SessionUtils.IncreaseMergeCount();
        if (dropped.hasCrop || dropped.hasUnidentifiedCrop)
        {
            // The lessons wait only for merged plants.
            OnMerge?.Invoke();
        }
    }

    private static void MergeCrops(Entity target, Entity dropped)
    {
        // The upgrade updates the daily challenge, for which the dropped crop must no longer count.
        dropped.IsDestroy(true);
        CropUtils.UpgradeCrop(target, amount: 1);
        if (dropped.hasCrop)
        {
            CropUtils.HarvestCrop(target);
            CropUtils.HarvestCrop(dropped);
        }
    }

    private static void MergeBuildings(Entity target, Entity dropped)
    {
        BuildingUtils.UpgradeBuilding(target);
        dropped.IsDestroy(true);
        BuildingUtils.CollectProducts(target);
        BuildingUtils.CollectProducts(dropped);
    }

    private static void MergeAnimals(Entity target, Entity dropped)
    {
        var hadFood = target.animal.data.isActive || dropped.animal.data.isActive;
        AnimalUtils.UpgradeAnimal(target);
        AnimalUtils.CollectProducts(target);
        AnimalUtils.CollectProducts(dropped);
        dropped.IsDestroy(true);
        // The upgrade has used up the food of both pens, so the player is reminded to feed the animals.
        if (hadFood)
        {
            DropFeedback.ShowHungryAnimals(target);
        }
    }

    private static string? GetMergeSound(Entity entity)
    {
        if (!entity.hasAnimal)
        {
            // Plants and buildings have the same sound.
            return "cropmerged";
        }

        return entity.animal.data.id switch
        {
            "cow" => "cow_merged",
            "chicken" => "chicken_merged",
            _ => null,
        };
    }
}
