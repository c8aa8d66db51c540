using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Advances the construction and production of all animal pens.</summary>
public sealed class AnimalSystem : IPoolSystem, IExecuteSystem
{
    private Group _pens = null!;

    public void SetPool(Pool pool) => _pens = pool.GetGroup(Matcher.AllOf(GameMatcher.Animal, GameMatcher.View));

    public void Execute()
    {
        var passedTime = FarmTime.Passed;
        if (passedTime <= 0)
        {
            return;
        }

        foreach (var e in _pens.Entities)
        {
            AnimalUtils.AddTimeForAnimals(e, passedTime);
        }
    }
}
