using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Destroys particle effects when they have ended.</summary>
public sealed class ParticleDestroySystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private Pool _pool = null!;
    private Group particleGroup = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize() => particleGroup = _pool.GetGroup(Matcher.AllOf(GameMatcher.Particle, GameMatcher.View));

    public void Execute()
    {
        if (particleGroup.Count > 0)
        {
            Array.ForEach(particleGroup.Entities, DestroyParticle);
        }
    }

    /// <summary>Destroys a particle effect when it has ended.</summary>
    public void DestroyParticle(Entity entity)
    {
        // Removes the effect from the group, so that this method is called only once for it.
        entity.IsParticle(false);
        var seconds = entity.view.controller.sceneObject.Get<ParticleSystem>()?.Duration ?? 0;
        Util.DelayedCall(seconds, () =>
        {
            if (entity.IsEnabled)
            {
                entity.IsDestroy(true);
            }
        });
    }
}
