using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Advances the construction and production of all buildings.</summary>
public sealed class BuildingSystem : IPoolSystem, IExecuteSystem
{
    private Group _buildings = null!;

    public void SetPool(Pool pool) => _buildings = pool.GetGroup(Matcher.AllOf(GameMatcher.Building, GameMatcher.View));

    public void Execute()
    {
        var passedTime = FarmTime.Passed;
        if (passedTime <= 0)
        {
            return;
        }

        foreach (var e in _buildings.Entities)
        {
            BuildingUtils.AddTimeForBuildings(e, passedTime);
        }
    }
}
