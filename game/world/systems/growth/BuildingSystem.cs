/*
 * Hands the farm time of each frame to BuildingUtils for every building in a group that SetPool
 * must have fetched before Execute runs.
 */
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Advances the construction and production of all buildings.</summary>
public sealed class BuildingSystem : IPoolSystem, IExecuteSystem
{
    private Group _buildingGroup = null!;

    /// <summary>
    /// Requiring a view means that a building without one gains no time.
    /// </summary>
    public void SetPool(Pool pool) => _buildingGroup = pool.GetGroup(Matcher.AllOf(GameMatcher.Building, GameMatcher.View));

    public void Execute()
    {
        var passedTime = FarmTime.DeltaTime;
        if (passedTime <= 0)
        {
            return;
        }

        foreach (var entity in _buildingGroup.Entities)
        {
            BuildingUtils.AddTimeForBuildings(entity, passedTime);
        }
    }
}
