using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Sets the sprites of harvest effects to the harvested products.</summary>
public sealed class HarvestParticleSystem : IPoolSystem, IExecuteSystem
{
    private Group _effects = null!;

    public void SetPool(Pool pool) => _effects = pool.GetGroup(Matcher.AllOf(GameMatcher.HarvestParticle, GameMatcher.View));

    public void Execute()
    {
        foreach (var e in _effects.Entities)
        {
            var particles = e.view.controller.sceneObject.Get<ParticleSystem>();
            if (particles != null)
            {
                particles.Sprite = ProductVisualFactory.Instance.GetCropHarvesMaterial(e.harvestParticle.type);
            }
        }
    }
}
