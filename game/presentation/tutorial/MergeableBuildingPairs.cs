using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Finds pairs of buildings or animal pens that can be merged without loss. Buildings that are producing cannot be merged, and merging a
/// fed pen would waste the food.
/// </summary>
internal static class MergeableBuildingPairs
{
    private static readonly Matcher ProducerMatcher = GameMatcher.View.AnyOf(GameMatcher.Building, GameMatcher.Animal);

    /// <summary>Returns all pairs in which the first building or pen can be dropped on the second to merge them.</summary>
    public static IEnumerable<(Entity From, Entity To)> Find()
    {
        var producers = Pools.sharedInstance.game!.GetGroup(ProducerMatcher).Entities;
        foreach (var from in producers)
        {
            foreach (var to in producers)
            {
                if (from != to && IsIdle(from) && IsIdle(to) && MergeHighlightSystem.CanMerge(to, from))
                {
                    yield return (from, to);
                }
            }
        }
    }

    private static bool IsIdle(Entity producer) =>
        producer.hasBuilding ? producer.building.data.activeRecipe == null : !producer.animal.data.isActive;
}
