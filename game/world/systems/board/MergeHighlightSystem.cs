using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Highlights the items with which the dragged item can be merged, and dims all others.</summary>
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
            var selected = selectedAddedCollector.Entities[0];
            selectedAddedCollector.Clear();
            if (itemGroup.Contains(selected))
            {
                HighlightFor(selected);
            }
        }

        if (selectedRemovedCollector.Count > 0)
        {
            selectedRemovedCollector.Clear();
            foreach (var item in itemGroup.Entities)
            {
                Show(item, isActive: true, isMatch: false);
            }
        }
    }

    public void TearDown()
    {
        selectedAddedCollector.Deactivate();
        selectedRemovedCollector.Deactivate();
    }

    /// <summary>Highlights an item if the selected item can be merged with it, and dims it otherwise.</summary>
    public void highlightEntity(Entity e, Entity selectedEntity)
    {
        var isMatch = CanMerge(e, selectedEntity);
        Show(e, isActive: isMatch, isMatch);
    }

    private void HighlightFor(Entity selected)
    {
        foreach (var item in itemGroup.Entities)
        {
            if (item != selected)
            {
                highlightEntity(item, selected);
            }
        }
    }

    /// <summary>Returns whether the selected item is merged with another item if the player drops it there.</summary>
    internal static bool CanMerge(Entity e, Entity selected)
    {
        var kind = KindOf(selected);
        if (kind == null || KindOf(e) != kind || kind.Value.Level >= kind.Value.MaxLevel)
        {
            return false;
        }

        var isSeed = e.hasCrop && kind.Value.Level == 1;
        return !isSeed && !IsUnderConstruction(e) && !IsUnderConstruction(selected);
    }

    /// <summary>Returns the properties that two items must have in common to be merged, or null if the item can never be merged.</summary>
    private static (string Id, int Level, int MaxLevel)? KindOf(Entity e)
    {
        if (e.hasCrop)
        {
            var crop = e.crop.data;
            return (crop.id, crop.level, CropUtils.GetCropConfig(crop).maxLevel);
        }

        if (e.hasUnidentifiedCrop)
        {
            // Merging at the highest level creates a seed.
            var unidentifiedCrop = e.unidentifiedCrop.data;
            return (unidentifiedCrop.id, unidentifiedCrop.level, ConfigUtils.config.unidentifiedCrop.maxLevel + 1);
        }

        if (e.hasBuilding)
        {
            var building = e.building.data;
            return (building.id, building.level, BuildingUtils.GetBuildingConfig(building.id).maxLevel);
        }

        if (e.hasAnimal)
        {
            var animal = e.animal.data;
            return (animal.id, animal.level, AnimalUtils.GetAnimalConfig(animal.id).maxLevel);
        }

        return null;
    }

    private static bool IsUnderConstruction(Entity e) =>
        (e.hasBuilding && e.building.data.isUnderConstruction) || (e.hasAnimal && e.animal.data.isUnderConstruction);

    private static void Show(Entity e, bool isActive, bool isMatch)
    {
        e.ViewAs<ViewController>()?.SetActiveColor(isActive);
        e.ViewAs<ItemViewController>()?.Invite(isMatch);
    }
}
