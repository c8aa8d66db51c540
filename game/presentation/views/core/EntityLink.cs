/*
 * Ties a scene object to one entity at a time and retains that entity while the link lasts. Link
 * and Unlink must alternate, otherwise they throw.
 */
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Links a scene object to the entity that it displays.</summary>
public sealed class EntityLink : Component
{
    private Entity? _entity;
    private Pool? _pool;

    public Entity? entity => _entity;

    public Pool? pool => _pool;

    public void Link(Entity entity, Pool pool)
    {
        if (_entity != null)
        {
            throw new InvalidOperationException($"EntityLink is already linked to {_entity}!");
        }

        _entity = entity;
        _pool = pool;
        entity.Retain(this);
    }

    public void Unlink()
    {
        if (_entity == null)
        {
            throw new InvalidOperationException("EntityLink is already unlinked!");
        }

        // Releases with the same owner that Link passed to Retain, and before the field is
        // cleared.
        _entity.Release(this);
        _entity = null;
        _pool = null;
    }

    protected override void OnDestroyed()
    {
        // Unlink would throw for an object that was already unlinked, such as one returned to a
        // pool.
        if (_entity != null)
        {
            Unlink();
        }
    }
}

public static class EntityLinkExtension
{
    public static EntityLink? GetEntityLink(this SceneObject sceneObject) => sceneObject.Get<EntityLink>();

    public static EntityLink Link(this SceneObject sceneObject, Entity entity, Pool pool)
    {
        // Unlink leaves the component in place, so a reused object gets the same one back.
        var link = sceneObject.GetOrAdd<EntityLink>();
        link.Link(entity, pool);
        return link;
    }

    public static void Unlink(this SceneObject sceneObject)
    {
        var link = sceneObject.GetEntityLink() ?? throw new InvalidOperationException($"'{sceneObject.Name}' has no EntityLink.");
        link.Unlink();
    }
}
