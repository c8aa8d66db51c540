/*
 * Destroys entities only once they carry the Destroy mark, so code such as a merge can mark an
 * item and still read its components afterwards.
 */
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Destroys the entities that were marked for destruction during the frame.</summary>
public sealed class DestroyEntitySystem : IPoolSystem, IReactiveSystem, ITearDownSystem
{
    private Pool _pool = null!;

    public Matcher Trigger => GameMatcher.Destroy;

    public void SetPool(Pool pool) => _pool = pool;

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            _pool.DestroyEntity(entity);
        }
    }

    /// <summary>
    /// Takes every entity with a view, marked or not; entities without one are left alone.
    /// </summary>
    public void TearDown() => Array.ForEach(_pool.GetGroup(GameMatcher.View).Entities, _pool.DestroyEntity);
}
