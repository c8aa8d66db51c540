using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>The root of a list item. The paths of all bindings below it are relative to the item's path.</summary>
public class ListItemComponentBinding : ComponentBinding
{
    protected override void OnCreated()
    {
        base.OnCreated();
        UpdateChildren(Object);
    }

    protected override void OnRefreshComponent() => UpdateChildren(Object);

    private void UpdateChildren(SceneObject part)
    {
        var innerItem = part.Get<ListItemComponentBinding>();
        if (innerItem != null && innerItem != this)
        {
            // The inner item updates its own children.
            UpdatePath(innerItem);
            return;
        }

        foreach (var component in part.Components)
        {
            if (component is ComponentBinding child && child != this)
            {
                UpdatePath(child);
            }
        }

        foreach (var childObject in part.Children)
        {
            UpdateChildren(childObject);
        }
    }

    private void UpdatePath(ComponentBinding child)
    {
        child.Init();
        child.context ??= context;
        if (path.Length > 0 && child.OriginalPath.Length > 0)
        {
            child.ContextPath = $"{path}.{child.OriginalPath}";
        }
    }
}
