using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Shows the player a short explanation when an item that they dropped did not do what they expected.</summary>
public static class DropFeedback
{
    /// <summary>Explains why an item changed places with a similar item instead of merging with it.</summary>
    public static void ShowSwap(Entity e, Entity other)
    {
        if (e.hasView && FindReasonNotMerged(e, other) is { } reason)
        {
            ShowMessage(e, reason);
        }
    }

    /// <summary>Explains why an item returned to its old position.</summary>
    public static void ShowReturn(Entity e, Entity? occupant)
    {
        if (e.hasView)
        {
            ShowMessage(e, GetReasonNotPlaced(e, occupant));
        }
    }

    /// <summary>Explains why animals that had been fed are hungry again after a merge.</summary>
    public static void ShowHungryAnimals(Entity e)
    {
        if (e.hasView)
        {
            ShowMessage(e, "Moving made them hungry!");
        }
    }

    private static void ShowMessage(Entity e, string text) => FloatingTextManager.ShowAbove(e.view.controller.position, text);

    /// <summary>Returns the reason why two similar items do not merge, or null if there is nothing to explain.</summary>
    private static string? FindReasonNotMerged(Entity e, Entity other)
    {
        if (e.hasCrop && other.hasCrop && e.crop.data.id == other.crop.data.id && e.crop.data.level == 1)
        {
            return "Seeds grow up first!";
        }

        return FindRank(e) is { } rank && rank == FindRank(other) && rank.Level == rank.Highest ? "That's as large as it gets!" : null;
    }

    /// <summary>
    /// Returns the reason why an item cannot be placed here. A large item covers several tiles, so a similar item on any of them counts.
    /// Players who drop crops on animals or buildings learn how to use these.
    /// </summary>
    private static string GetReasonNotPlaced(Entity e, Entity? occupant)
    {
        var board = e.placement.gridEntity;
        foreach (var place in GridUtils.GetGridPositions(e.placement.position, e.gridElement.size))
        {
            if (GridUtils.IsInBounds(board.gridConfig.gridSize, place) && board.grid.items[place.x, place.y] is { } below && FindReasonNotMerged(e, below) is { } reason)
            {
                return reason;
            }
        }

        if (e.hasCrop && occupant is { hasAnimal: true, animal.data: { isUnderConstruction: false } pen }
            && AnimalUtils.GetAnimalConfig(pen.id).animalFeed == e.crop.data.id)
        {
            return pen.isActive ? "They have eaten!" : "Tap them to feed them!";
        }

        if (e.hasCrop && occupant is { hasBuilding: true, building.data.isUnderConstruction: false })
        {
            return "Tap it for the recipes!";
        }

        return e.gridElement.size == IntVector2.one ? "No room there!" : "Needs four free fields!";
    }

    private static (string Id, int Level, int Highest)? FindRank(Entity e) =>
        e.hasCrop ? (e.crop.data.id, e.crop.data.level, CropUtils.GetCropConfig(e.crop.data).maxLevel)
        : e.hasBuilding ? (e.building.data.id, e.building.data.level, BuildingUtils.GetBuildingConfig(e.building.data.id).maxLevel)
        : e.hasAnimal ? (e.animal.data.id, e.animal.data.level, AnimalUtils.GetAnimalConfig(e.animal.data.id).maxLevel)
        : null;
}
