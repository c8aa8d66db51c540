using System.Numerics;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static class EntityViews
{
    extension(Entity entity)
    {
        /// <summary>The entity's view when it has one of that kind; an item has none in the frame in which it is made.</summary>
        public T? ViewAs<T>()
            where T : class, IViewController => entity.hasView ? entity.view.controller as T : null;

        /// <summary>Where the entity is seen.</summary>
        public Vector3 viewPosition => entity.hasView ? entity.view.controller.position : entity.position.value;
    }
}
