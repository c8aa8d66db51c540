using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Handles a dropped item: places it, merges it, swaps it with another item, or returns it to its old position.</summary>
public sealed class PlacementSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private const float SwapDuration = 0.1f;
    private Pool _pool = null!;
    private Group placementGroup = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize() => placementGroup = _pool.GetGroup(GameMatcher.Placement);

    public void Execute()
    {
        if (placementGroup.Count == 0)
        {
            return;
        }

        foreach (var entity in placementGroup.Entities)
        {
            if (!entity.isDestroy)
            {
                HandleDrop(entity);
            }

            entity.RemovePlacement();
        }
    }

    /// <summary>
    /// Marks a dropped item to be merged with the item on the target tile, later in the same frame. Returns false if the items cannot be
    /// merged.
    /// </summary>
    public bool Merge(Entity entity, Entity? targetEntity)
    {
        if (targetEntity == null || entity.placement.position != targetEntity.gridElement.origin || !CanMerge(entity, targetEntity))
        {
            return false;
        }

        entity.AddMerge(targetEntity);
        return true;
    }

    /// <summary>
    /// Swaps a dropped item with the item on the target tile. Returns false if no item covers exactly the tiles on which the item was
    /// dropped.
    /// </summary>
    public bool Swap(Entity entity, Entity sourceGridEntity, IntVector2 sourcePosition, Entity? targetEntity)
    {
        if (targetEntity == null || !CanSwapOrMerge(entity, targetEntity, entity.placement.position))
        {
            return false;
        }

        DropFeedback.ShowSwap(entity, targetEntity);
        var targetBoard = targetEntity.gridElement.gridEntity!;
        var targetPosition = targetEntity.gridElement.origin;
        GridUtils.Remove(targetBoard, targetPosition);
        GridUtils.Place(sourceGridEntity, targetEntity, sourcePosition);
        SlideTo(targetEntity, sourceGridEntity, sourcePosition);
        GridUtils.Place(targetBoard, entity, targetPosition);
        MoveTo(entity, targetBoard, targetPosition);
        return true;
    }

    /// <summary>Returns whether a dropped item can be swapped or merged with the item that occupies the tile.</summary>
    internal static bool CanSwapOrMerge(Entity entity, Entity other, IntVector2 position) =>
        entity.gridElement.size == other.gridElement.size && position == other.gridElement.origin;

    /// <summary>
    /// Returns whether an item can be dropped on a tile: the space is free, or the item there can be swapped or merged with it.
    /// </summary>
    internal static bool CanDropOn(Entity item, Entity board, IntVector2 position)
    {
        if (GridUtils.IsAreaFree(board, position, item.gridElement.size, ignoredItem: item))
        {
            return true;
        }

        var occupant = board.grid.items[position.x, position.y];
        return occupant != null && CanSwapOrMerge(item, occupant, position);
    }

    public void PlacementAudioEffect(Entity entity)
    {
        var sound = GetPlacementSound(entity);
        if (sound != null)
        {
            GameServices.PlayEffect(sound);
        }
    }

    private void HandleDrop(Entity entity)
    {
        var targetBoard = entity.placement.gridEntity;
        var targetPosition = entity.placement.position;
        var sourceBoard = entity.gridElement.gridEntity!;
        var sourcePosition = entity.gridElement.origin;

        // The item must not count as an obstacle for itself.
        GridUtils.Remove(sourceBoard, sourcePosition);
        if (GridUtils.CanPlace(targetBoard, entity, targetPosition))
        {
            PlaceOnBoard(entity, targetBoard, targetPosition);
            return;
        }

        var occupant = targetBoard.grid.items[targetPosition.x, targetPosition.y];
        if (Merge(entity, occupant) || Swap(entity, sourceBoard, sourcePosition, occupant))
        {
            return;
        }

        if (targetPosition != sourcePosition)
        {
            DropFeedback.ShowReturn(entity, occupant);
        }

        PlaceOnBoard(entity, sourceBoard, sourcePosition);
    }

    private void PlaceOnBoard(Entity entity, Entity board, IntVector2 position)
    {
        GridUtils.Place(board, entity, position);
        MoveTo(entity, board, position);
        PlacementAudioEffect(entity);
    }

    private static bool CanMerge(Entity entity, Entity target)
    {
        if (entity.hasCrop && target.hasCrop)
        {
            return CropUtils.IsMergeable(target.crop.data, entity.crop.data);
        }

        if (entity.hasBuilding && target.hasBuilding)
        {
            return CheckBuildingsForMerge(target.building.data, entity.building.data);
        }

        if (entity.hasUnidentifiedCrop && target.hasUnidentifiedCrop)
        {
            return CropUtils.IsMergeable(target.unidentifiedCrop.data, entity.unidentifiedCrop.data);
        }

        return entity.hasAnimal && target.hasAnimal && AnimalUtils.IsMergeable(target.animal.data, entity.animal.data);
    }

    /// <summary>Returns whether two buildings can be merged. If only an unfinished production prevents this, shows a message.</summary>
    private static bool CheckBuildingsForMerge(BuildingGridData target, BuildingGridData dropped)
    {
        if (!BuildingUtils.IsMergeable(target, dropped))
        {
            return false;
        }

        if (target.activeRecipe == null && dropped.activeRecipe == null)
        {
            return true;
        }

        ErrorPopups.ShowActiveBuildings();
        return false;
    }

    private static void MoveTo(Entity entity, Entity board, IntVector2 position) =>
        entity.ReplacePosition(GridUtils.GetWorldCenterOfNodes(board.gridConfig, position, entity.gridElement.size));

    private static void SlideTo(Entity entity, Entity board, IntVector2 position)
    {
        var worldPosition = GridUtils.GetWorldCenterOfNodes(board.gridConfig, position, entity.gridElement.size);
        if (!entity.hasView)
        {
            entity.ReplacePosition(worldPosition);
            return;
        }

        Tweens.MoveTo(entity.view.controller.sceneObject, worldPosition, SwapDuration).OnComplete(() =>
        {
            // The player may already have moved or removed the item when the animation ends.
            var currentBoard = entity.IsEnabled ? entity.gridElement.gridEntity : null;
            if (currentBoard != null)
            {
                MoveTo(entity, currentBoard, entity.gridElement.origin);
            }
        });
    }

    private static string? GetPlacementSound(Entity entity)
    {
        if (entity.hasCrop)
        {
            return "cropplanted";
        }

        if (entity.hasBuilding)
        {
            return "building_placed";
        }

        if (!entity.hasAnimal)
        {
            return null;
        }

        return entity.animal.data.id switch
        {
            "cow" => "cow_placed",
            "chicken" => "chicken_placed",
            _ => null,
        };
    }
}
