using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Highlights the items that the dragged item can be merged with, and dims all others.</summary>
public sealed class MergeHighlightSystem : IPoolSystem, IInitializeSystem, IExecuteSystem, ITearDownSystem
{
    private static readonly Matcher Items = GameMatcher.View.AnyOf(
        GameMatcher.Crop, GameMatcher.UnidentifiedCrop, GameMatcher.Building, GameMatcher.Animal, GameMatcher.Decoration);

    private Pool _pool = null!;
    private Group itemGroup = null!;
    private Collector selectedAddedCollector = null!;
    private Collector selectedRemovedCollector = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize()
    {
        itemGroup = _pool.GetGroup(Items);
        selectedAddedCollector = new Collector(_pool.GetGroup(GameMatcher.Selected), GroupEvents.Added);
        selectedRemovedCollector = new Collector(_pool.GetGroup(GameMatcher.Selected), GroupEvents.Removed);
    }

    public void Execute()
    {
        if (selectedAddedCollector.Count > 0)
        {
            // The player can hold only one item.
            var selectedItem = selectedAddedCollector.Entities[0];
            selectedAddedCollector.Clear();
            if (itemGroup.Contains(selectedItem))
            {
                HighlightMergeTargets(selectedItem);
            }
        }

        if (selectedRemovedCollector.Count > 0)
        {
            // The player has dropped the item, so all items look normal again.
            selectedRemovedCollector.Clear();
            foreach (var item in itemGroup.Entities)
            {
                UpdateHighlight(item, isDimmed: false, isMatch: false);
            }
        }
    }

    public void TearDown()
    {
        selectedAddedCollector.Deactivate();
        selectedRemovedCollector.Deactivate();
    }

    /// <summary>Highlights an item if the selected item can be merged with it, and dims it otherwise.</summary>
    public void highlightEntity(Entity entity, Entity selectedEntity)
    {
        var isMatch = CanMerge(entity, selectedEntity);
        UpdateHighlight(entity, isDimmed: !isMatch, isMatch);
    }

    private void HighlightMergeTargets(Entity selectedItem)
    {
        foreach (var item in itemGroup.Entities)
        {
            if (item != selectedItem)
            {
                highlightEntity(item, selectedItem);
            }
        }
    }

    /// <summary>
    /// Returns whether the selected item and another item can be merged. Ignores that buildings must first finish their production.
    /// </summary>
    internal static bool CanMerge(Entity entity, Entity selected)
    {
        var selectedKey = FindMergeKey(selected);
        if (selectedKey == null || FindMergeKey(entity) != selectedKey || selectedKey.Value.Level >= selectedKey.Value.MaxLevel)
        {
            return false;
        }

        var isSeed = entity.hasCrop && selectedKey.Value.Level == 1;
        return !isSeed && !IsUnderConstruction(entity) && !IsUnderConstruction(selected);
    }

    /// <summary>Returns the properties that must match for two items to be merged, or null if the item can never be merged.</summary>
    internal static (string Id, int Level, int MaxLevel)? FindMergeKey(Entity entity)
    {
        if (entity.hasCrop)
        {
            var crop = entity.crop.data;
            return (crop.id, crop.level, CropUtils.GetCropConfig(crop).maxLevel);
        }

        if (entity.hasUnidentifiedCrop)
        {
            // Merging at the highest level creates a seed.
            var unidentifiedCrop = entity.unidentifiedCrop.data;
            return (unidentifiedCrop.id, unidentifiedCrop.level, ConfigUtils.config.unidentifiedCrop.maxLevel + 1);
        }

        if (entity.hasBuilding)
        {
            var building = entity.building.data;
            return (building.id, building.level, BuildingUtils.GetBuildingConfig(building.id).maxLevel);
        }

        if (entity.hasAnimal)
        {
            var animal = entity.animal.data;
            return (animal.id, animal.level, AnimalUtils.GetAnimalConfig(animal.id).maxLevel);
        }

        return null;
    }

    private static bool IsUnderConstruction(Entity entity) =>
        (entity.hasBuilding && entity.building.data.isUnderConstruction) || (entity.hasAnimal && entity.animal.data.isUnderConstruction);

    private static void UpdateHighlight(Entity entity, bool isDimmed, bool isMatch)
    {
        entity.FindView<ViewController>()?.SetActiveColor(!isDimmed);
        entity.FindView<ItemViewController>()?.SetMergeHighlight(isMatch);
    }
}
