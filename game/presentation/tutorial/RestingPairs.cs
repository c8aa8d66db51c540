using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Finds pairs of buildings or animal pens that can be merged without a loss: a building that is producing cannot be merged, and merging a
/// fed pen would waste the food.
/// </summary>
internal static class RestingPairs
{
    private static readonly Matcher Homes = GameMatcher.View.AnyOf(GameMatcher.Building, GameMatcher.Animal);

    /// <summary>Returns all pairs of which the first can be dropped on the second.</summary>
    public static IEnumerable<(Entity From, Entity To)> Find()
    {
        var producers = Pools.sharedInstance.game!.GetGroup(Homes).Entities;
        foreach (var from in producers)
        {
            foreach (var to in producers)
            {
                if (from != to && IsAtRest(from) && IsAtRest(to) && MergeHighlightSystem.CanMerge(to, from))
                {
                    yield return (from, to);
                }
            }
        }
    }

    private static bool IsAtRest(Entity producer) =>
        producer.hasBuilding ? producer.building.data.activeRecipe == null : !producer.animal.data.isActive;
}
