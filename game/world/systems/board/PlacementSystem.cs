using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Handles a dropped item: places it, merges it, swaps it with another item, or returns it to its old position.</summary>
public sealed class PlacementSystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private const float SwapSeconds = 0.1f;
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

        foreach (var e in placementGroup.Entities)
        {
            if (!e.isDestroy)
            {
                Drop(e);
            }

            e.RemovePlacement();
        }
    }

    /// <summary>
    /// Requests the merge of a dropped item with the item at that position. The merge is performed later in the same frame.
    /// </summary>
    /// <returns>Whether the items can be merged.</returns>
    public bool Merge(Entity e, Entity? targetEntity)
    {
        if (targetEntity == null || e.placement.position != targetEntity.gridElement.origin || !CanMerge(e, targetEntity))
        {
            return false;
        }

        e.AddMerge(targetEntity);
        return true;
    }

    /// <summary>Swaps a dropped item with the item at that position. Returns false if their sizes differ.</summary>
    public bool Swap(Entity e, Entity sourceGridEntity, IntVector2 sourcePosition, Entity? targetEntity)
    {
        if (targetEntity == null || !CanSwap(e, targetEntity, e.placement.position))
        {
            return false;
        }

        BoardAnswers.Exchanged(e, targetEntity);
        var board = targetEntity.gridElement.gridEntity!;
        var position = targetEntity.gridElement.origin;
        GridUtils.Remove(board, position);
        GridUtils.Place(sourceGridEntity, targetEntity, sourcePosition);
        SlideTo(targetEntity, sourceGridEntity, sourcePosition);
        GridUtils.Place(board, e, position);
        MoveTo(e, board, position);
        return true;
    }

    /// <summary>Returns whether a dropped item can be swapped or merged with the item that occupies the cell.</summary>
    internal static bool CanSwap(Entity e, Entity other, IntVector2 position) =>
        e.gridElement.size == other.gridElement.size && position == other.gridElement.origin;

    /// <summary>
    /// Returns whether an item can be dropped on a cell: the space is free, or the item there can be swapped or merged with it.
    /// </summary>
    internal static bool IsWelcome(Entity item, Entity board, IntVector2 position)
    {
        if (GridUtils.IsFree(board, position, item.gridElement.size, item))
        {
            return true;
        }

        var occupant = board.grid.items[position.x, position.y];
        return occupant != null && CanSwap(item, occupant, position);
    }

    public void PlacementAudioEffect(Entity e)
    {
        var sound = SoundOf(e);
        if (sound != null)
        {
            GameServices.PlayEffect(sound);
        }
    }

    private void Drop(Entity e)
    {
        var targetBoard = e.placement.gridEntity;
        var targetPosition = e.placement.position;
        var sourceBoard = e.gridElement.gridEntity!;
        var sourcePosition = e.gridElement.origin;
        GridUtils.Remove(sourceBoard, sourcePosition);
        if (GridUtils.CanPlace(targetBoard, e, targetPosition))
        {
            Settle(e, targetBoard, targetPosition);
            return;
        }

        var occupant = targetBoard.grid.items[targetPosition.x, targetPosition.y];
        if (Merge(e, occupant) || Swap(e, sourceBoard, sourcePosition, occupant))
        {
            return;
        }

        if (targetPosition != sourcePosition)
        {
            BoardAnswers.PutBack(e, occupant);
        }

        Settle(e, sourceBoard, sourcePosition);
    }

    private void Settle(Entity e, Entity board, IntVector2 position)
    {
        GridUtils.Place(board, e, position);
        MoveTo(e, board, position);
        PlacementAudioEffect(e);
    }

    private static bool CanMerge(Entity e, Entity target)
    {
        if (e.hasCrop && target.hasCrop)
        {
            return CropUtils.IsMergeable(target.crop.data, e.crop.data);
        }

        if (e.hasBuilding && target.hasBuilding)
        {
            return CanMergeBuildings(target.building.data, e.building.data);
        }

        if (e.hasUnidentifiedCrop && target.hasUnidentifiedCrop)
        {
            return CropUtils.IsMergeable(target.unidentifiedCrop.data, e.unidentifiedCrop.data);
        }

        return e.hasAnimal && target.hasAnimal && AnimalUtils.IsMergeable(target.animal.data, e.animal.data);
    }

    private static bool CanMergeBuildings(BuildingGridData target, BuildingGridData dropped)
    {
        if (!BuildingUtils.IsMergeable(target, dropped))
        {
            return false;
        }

        if (target.activeRecipe == null && dropped.activeRecipe == null)
        {
            return true;
        }

        Refusals.ActiveBuildings();
        return false;
    }

    private static void MoveTo(Entity e, Entity board, IntVector2 position) =>
        e.ReplacePosition(GridUtils.GetWorldCenterOfNodes(board.gridConfig, position, e.gridElement.size));

    private static void SlideTo(Entity e, Entity board, IntVector2 position)
    {
        var worldPosition = GridUtils.GetWorldCenterOfNodes(board.gridConfig, position, e.gridElement.size);
        if (!e.hasView)
        {
            e.ReplacePosition(worldPosition);
            return;
        }

        Tweens.MoveTo(e.view.controller.sceneObject, worldPosition, SwapSeconds).OnComplete(() =>
        {
            // The player may already have moved or removed the item when the animation ends.
            var currentBoard = e.IsEnabled ? e.gridElement.gridEntity : null;
            if (currentBoard != null)
            {
                MoveTo(e, currentBoard, e.gridElement.origin);
            }
        });
    }

    private static string? SoundOf(Entity e)
    {
        if (e.hasCrop)
        {
            return "cropplanted";
        }

        if (e.hasBuilding)
        {
            return "building_placed";
        }

        if (!e.hasAnimal)
        {
            return null;
        }

        return e.animal.data.id switch
        {
            "cow" => "cow_placed",
            "chicken" => "chicken_placed",
            _ => null,
        };
    }
}
