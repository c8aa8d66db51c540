/*
 * Passes each frame's farm time to every animal that has a view, and does nothing in frames where
 * no time passes.
 */
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Advances the construction and production of all animal pens.</summary>
public sealed class AnimalSystem : IPoolSystem, IExecuteSystem
{
    private Group _animalGroup = null!;

    public void SetPool(Pool pool) => _animalGroup = pool.GetGroup(Matcher.AllOf(GameMatcher.Animal, GameMatcher.View));

    public void Execute()
    {
        // Already includes the time boost: 0.02 real seconds at boost 2 give 0.04.
        var passedTime = FarmTime.DeltaTime;
        if (passedTime <= 0)
        {
            return;
        }

        foreach (var entity in _animalGroup.Entities)
        {
            AnimalUtils.AddTimeForAnimals(entity, passedTime);
        }
    }
}
