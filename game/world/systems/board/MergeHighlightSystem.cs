using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>While an item is dragged, dims all those that it cannot merge with.</summary>
public sealed class MergeHighlightSystem : IPoolSystem, IInitializeSystem, IExecuteSystem, ITearDownSystem
{
    private static readonly Matcher Items = GameMatcher.View.AnyOf(
        GameMatcher.Crop, GameMatcher.UnidentifiedCrop, GameMatcher.Building, GameMatcher.Animal, GameMatcher.Decoration);

    private Pool _pool = null!;
    private Group _items = null!;
    private Collector _pickedUp = null!;
    private Collector _letGo = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize()
    {
        _items = _pool.GetGroup(Items);
        _pickedUp = new Collector(_pool.GetGroup(GameMatcher.Selected), GroupEvents.Added);
        _letGo = new Collector(_pool.GetGroup(GameMatcher.Selected), GroupEvents.Removed);
    }

    public void Execute()
    {
        if (_pickedUp.Count > 0)
        {
            var selected = _pickedUp.Entities[0];
            _pickedUp.Clear();
            if (_items.Contains(selected))
            {
                HighlightFor(selected);
            }
        }

        if (_letGo.Count > 0)
        {
            _letGo.Clear();
            foreach (var item in _items.Entities)
            {
                SetActiveColor(item, true);
            }
        }
    }

    public void TearDown()
    {
        _pickedUp.Deactivate();
        _letGo.Deactivate();
    }

    /// <summary>Shows an item as it is when the selected one can merge with it, else dimmed.</summary>
    public void highlightEntity(Entity e, Entity selectedEntity) => SetActiveColor(e, CanMerge(e, selectedEntity));

    private void HighlightFor(Entity selected)
    {
        foreach (var item in _items.Entities)
        {
            if (item != selected)
            {
                highlightEntity(item, selected);
            }
        }
    }

    private static bool CanMerge(Entity e, Entity selected) =>
        KindOf(selected) is { } kind
        && KindOf(e) == kind
        && kind.Level < kind.MaxLevel
        && !(e.hasCrop && kind.Level == 1)
        && !IsUnderConstruction(e)
        && !IsUnderConstruction(selected);

    /// <summary>What must be equal for a merge; none for what never merges.</summary>
    private static (string Id, int Level, int MaxLevel)? KindOf(Entity e)
    {
        if (e.hasCrop)
        {
            return (e.crop.data.id, e.crop.data.level, CropUtils.GetCropConfig(e.crop.data).maxLevel);
        }

        if (e.hasUnidentifiedCrop)
        {
            var crop = e.unidentifiedCrop.data;
            return (crop.id, crop.level, ConfigUtils.config.unidentifiedCrop.maxLevel + 1);
        }

        if (e.hasBuilding)
        {
            return (e.building.data.id, e.building.data.level, BuildingUtils.GetBuildingConfig(e.building.data.id).maxLevel);
        }

        return e.hasAnimal ? (e.animal.data.id, e.animal.data.level, AnimalUtils.GetAnimalConfig(e.animal.data.id).maxLevel) : null;
    }

    private static bool IsUnderConstruction(Entity e) =>
        (e.hasBuilding && e.building.data.isUnderConstruction) || (e.hasAnimal && e.animal.data.isUnderConstruction);

    private static void SetActiveColor(Entity e, bool isActive) => e.ViewAs<ViewController>()?.SetActiveColor(isActive);
}
