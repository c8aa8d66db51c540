using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Houses and pens that become one with another and lose nothing by it: an oven at work refuses, and a fed pen would be hungry again.</summary>
internal static class RestingPairs
{
    private static readonly Matcher Homes = GameMatcher.View.AnyOf(GameMatcher.Building, GameMatcher.Animal);

    public static IEnumerable<(Entity From, Entity To)> Find()
    {
        var homes = Pools.sharedInstance.game!.GetGroup(Homes).Entities;
        foreach (var from in homes)
        {
            foreach (var to in homes)
            {
                if (from != to && IsAtRest(from) && IsAtRest(to) && MergeHighlightSystem.CanMerge(to, from))
                {
                    yield return (from, to);
                }
            }
        }
    }

    private static bool IsAtRest(Entity home) => home.hasBuilding ? home.building.data.activeRecipe == null : !home.animal.data.isActive;
}
