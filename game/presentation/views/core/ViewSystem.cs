using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>
/// Takes a scene object from a pool for each entity with a prefab, and returns it to the pool when the entity is removed.
/// </summary>
public sealed class ViewSystem(SceneObject rootContainer) : IPoolSystem, IInitializeSystem, IReactiveSystem
{
    private SceneObject container = null!;
    private Pool pool = null!;
    private Group loadedGroup = null!;
    private bool _isFarmShown;

    public Matcher Trigger => GameMatcher.Prefab;

    public void SetPool(Pool pool) => this.pool = pool;

    public void Initialize()
    {
        container = SceneObject.Create($"{pool.Name} Views", rootContainer);
        loadedGroup = pool.GetGroup(GameMatcher.View);
        loadedGroup.Removed += OnViewRemoved;
    }

    public void Execute(IReadOnlyList<Entity> entities)
    {
        foreach (var entity in entities)
        {
            CreateView(entity);

            // The items of a loaded farm appear immediately. Only items that are added later pop up.
            if (!_isFarmShown)
            {
                entity.FindView<ItemViewController>()?.SkipCreateAnimation();
            }
        }

        _isFarmShown = true;
    }

    private static void OnViewRemoved(Entity entity, int index, IComponent component)
    {
        // When the whole farm is closed, the views are destroyed before their entities.
        var controller = ((ViewComponent)component).controller;
        if (controller.sceneObject.Exists())
        {
            controller.Reset();
            ObjectPool.GetInstance().ReturnObject(controller.sceneObject);
        }
    }

    private void CreateView(Entity entity)
    {
        var viewObject = ObjectPool.GetInstance().GetObject(entity.prefab.name);
        if (viewObject == null)
        {
            return;
        }

        viewObject.SetParent(container);
        viewObject.Link(entity, pool);
        var controller = viewObject.Get<IViewController>()!;
        entity.AddView(controller);
        controller.Show(animated: false);
    }
}
