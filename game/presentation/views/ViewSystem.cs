/*
 * Turns each entity delivered by the Prefab trigger into a scene object under the root container.
 */
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Gives every entity that names a template its view.</summary>
public sealed class ViewSystem(SceneObject rootContainer) : IPoolSystem, IReactiveSystem
{
    private Pool _pool = null!;

    public Matcher Trigger => GameMatcher.Prefab;

    public void SetPool(Pool pool) => _pool = pool;

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            var view = SceneObject.Create(entity.prefab.name, rootContainer).Add<ViewController>();
            // Linking comes before AddView, so that code reacting to the new view component finds
            // the entity already linked.
            view.Link(entity, _pool);
            entity.AddView(view);
        }
    }
}
