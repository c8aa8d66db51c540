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
        if (placementGroup.Count > 0)
        {
            foreach (var e in placementGroup.Entities)
            {
                if (!e.isDestroy)
                {
                    Drop(e);
                }

                e.RemovePlacement();
            }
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
    internal static bool CanSwap(Entity e, Entity other, IntVector2 place) =>
        e.gridElement.size == other.gridElement.size && place == other.gridElement.origin;

    /// <summary>
    /// Returns whether an item can be dropped on a cell: the space is free, or the item there can be swapped or merged with it.
    /// </summary>
    internal static bool IsWelcome(Entity item, Entity board, IntVector2 place) =>
        GridUtils.IsFree(board, place, item.gridElement.size, item)
        || (board.grid.items[place.x, place.y] is { } other && CanSwap(item, other, place));

    public void PlacementAudioEffect(Entity e)
    {
        if (SoundOf(e) is { } sound)
        {
            GameServices.PlayEffect(sound);
        }
    }

    private void Drop(Entity e)
    {
        var target = e.placement.gridEntity;
        var source = e.gridElement.gridEntity!;
        var origin = e.gridElement.origin;
        var position = e.placement.position;
        GridUtils.Remove(source, origin);
        if (GridUtils.CanPlace(target, e, position))
        {
            Settle(e, target, position);
        }
        else
        {
            var occupant = target.grid.items[position.x, position.y];
            if (!Merge(e, occupant) && !Swap(e, source, origin, occupant))
            {
                if (position != origin)
                {
                    BoardAnswers.PutBack(e, occupant);
                }

                Settle(e, source, origin);
            }
        }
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
        var place = GridUtils.GetWorldCenterOfNodes(board.gridConfig, position, e.gridElement.size);
        if (!e.hasView)
        {
            e.ReplacePosition(place);
            return;
        }

        // The player may already have moved the item elsewhere when the animation ends.
        Tweens.MoveTo(e.view.controller.sceneObject, place, SwapSeconds).OnComplete(() =>
        {
            if (e is { IsEnabled: true, gridElement: { gridEntity: { } now, origin: var origin } })
            {
                MoveTo(e, now, origin);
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

        return !e.hasAnimal ? null : e.animal.data.id switch
        {
            "cow" => "cow_placed",
            "chicken" => "chicken_placed",
            _ => null,
        };
    }
}
