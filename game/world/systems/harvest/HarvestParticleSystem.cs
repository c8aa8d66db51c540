/*
 * On each run, looks up the sprite for an entity's harvested type and assigns it to the particle
 * system of its view, even if it is unchanged. SetPool must run first, because it supplies the
 * group that Execute walks.
 */
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Sets the sprites of harvest effects to the harvested products.</summary>
public sealed class HarvestParticleSystem : IPoolSystem, IExecuteSystem
{
    private Group _effectGroup = null!;

    public void SetPool(Pool pool) => _effectGroup = pool.GetGroup(Matcher.AllOf(GameMatcher.HarvestParticle, GameMatcher.View));

    public void Execute()
    {
        foreach (var entity in _effectGroup.Entities)
        {
            var particles = entity.view.controller.sceneObject.Get<ParticleSystem>();
            if (particles != null)
            {
                particles.Sprite = ProductVisualFactory.Instance.GetCropHarvesMaterial(entity.harvestParticle.type);
            }
        }
    }
}
