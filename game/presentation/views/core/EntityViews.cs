using System.Numerics;
using Nexo.Entities;

namespace Vrelworks.Orchado;

public static class EntityViews
{
    extension(Entity entity)
    {
        /// <summary>
        /// Returns the entity's view, or null if it has no view of this type. A new item has no view in its first frame.
        /// </summary>
        public T? FindView<T>()
            where T : class, IViewController => entity.hasView ? entity.view.controller as T : null;

        /// <summary>
        /// The position where the entity is displayed. It can differ from the entity's own position during an animation.
        /// </summary>
        public Vector3 viewPosition => entity.hasView ? entity.view.controller.position : entity.position.value;
    }
}
