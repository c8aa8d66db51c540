using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Ends effects once they have played.</summary>
public sealed class ParticleDestroySystem : IPoolSystem, IInitializeSystem, IExecuteSystem
{
    private Pool _pool = null!;
    private Group _particles = null!;

    public void SetPool(Pool pool) => _pool = pool;

    public void Initialize() => _particles = _pool.GetGroup(Matcher.AllOf(GameMatcher.Particle, GameMatcher.View));

    public void Execute()
    {
        if (_particles.Count > 0)
        {
            Array.ForEach(_particles.Entities, DestroyParticle);
        }
    }

    public void DestroyParticle(Entity e)
    {
        e.IsParticle(false);
        var seconds = e.view.controller.sceneObject.Get<ParticleSystem>()?.Duration ?? 0;
        Util.DelayedCall(seconds, () =>
        {
            if (e.IsEnabled)
            {
                e.IsDestroy(true);
            }
        });
    }
}
