using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Shows the player a short explanation when an item that they dropped did not do what they expected.</summary>
public static class DropFeedback
{
    /// <summary>Explains why an item changed places with a similar item instead of merging with it.</summary>
    public static void ShowSwap(Entity item, Entity other)
    {
        if (item.hasView && FindReasonNotMerged(item, other) is { } reason)
        {
            ShowMessage(item, reason);
        }
    }

    /// <summary>Explains why an item returned to its old position.</summary>
    public static void ShowReturn(Entity item, Entity? occupant)
    {
        if (item.hasView)
        {
            ShowMessage(item, GetReasonNotPlaced(item, occupant));
        }
    }

    /// <summary>Explains why animals that had been fed are hungry again after a merge.</summary>
    public static void ShowHungryAnimals(Entity item)
    {
        if (item.hasView)
        {
            ShowMessage(item, "Moving made them hungry!");
        }
    }

    private static void ShowMessage(Entity item, string text) => FloatingTextManager.ShowAbove(item.view.controller.position, text);

    /// <summary>Returns the reason why two similar items do not merge, or null if there is nothing to explain.</summary>
    private static string? FindReasonNotMerged(Entity item, Entity other)
    {
        var areSameCrops = item.hasCrop && other.hasCrop && item.crop.data.id == other.crop.data.id;
        if (areSameCrops && item.crop.data.level == 1)
        {
            return "Let the seeds grow first!";
        }

        var mergeKey = MergeHighlightSystem.FindMergeKey(item);
        var haveSameKey = mergeKey != null && mergeKey == MergeHighlightSystem.FindMergeKey(other);
        var isHighestLevel = haveSameKey && mergeKey!.Value.Level == mergeKey.Value.MaxLevel;
        return isHighestLevel ? "That's as large as it gets!" : null;
    }

    /// <summary>Returns a text that explains why an item could not be placed where the player dropped it.</summary>
    /// <remarks>
    /// A large item covers several tiles. If an item on any of them is similar, the text explains why the two items do not merge. If a crop
    /// was dropped on a building or on animals that eat it, the text explains how to use the building or feed the animals.
    /// </remarks>
    private static string GetReasonNotPlaced(Entity item, Entity? occupant)
    {
        if (FindReasonNotMergedWithItemsBelow(item) is { } reason)
        {
            return reason;
        }

        if (item.hasCrop && occupant is { hasAnimal: true, animal.data: { isUnderConstruction: false } pen })
        {
            var isFeed = AnimalUtils.GetAnimalConfig(pen.id).animalFeed == item.crop.data.id;
            if (isFeed)
            {
                return pen.isActive ? "They have just eaten!" : "Tap them to feed them!";
            }
        }

        if (item.hasCrop && occupant is { hasBuilding: true, building.data.isUnderConstruction: false })
        {
            return "Tap it for the recipes!";
        }

        return item.gridElement.size == IntVector2.one ? "No room there!" : "Needs four free fields!";
    }

    private static string? FindReasonNotMergedWithItemsBelow(Entity item)
    {
        var board = item.placement.gridEntity;
        foreach (var cell in GridUtils.GetGridPositions(item.placement.position, item.gridElement.size))
        {
            if (!GridUtils.IsInBounds(board.gridConfig.gridSize, cell))
            {
                continue;
            }

            var itemBelow = board.grid.items[cell.x, cell.y];
            if (itemBelow != null && FindReasonNotMerged(item, itemBelow) is { } reason)
            {
                return reason;
            }
        }

        return null;
    }
}
