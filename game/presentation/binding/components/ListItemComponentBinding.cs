using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>The root of a list item. The paths of all bindings below it are relative to the item's path.</summary>
public class ListItemComponentBinding : ComponentBinding
{
    protected override void OnCreated()
    {
        base.OnCreated();
        UpdatePathsIn(Object);
    }

    protected override void OnRefreshComponent() => UpdatePathsIn(Object);

    /// <summary>Prefixes the binding paths of an object and its children with the path of this list item.</summary>
    private void UpdatePathsIn(SceneObject element)
    {
        var innerItem = element.Get<ListItemComponentBinding>();
        if (innerItem != null && innerItem != this)
        {
            // The inner item updates its own children.
            UpdatePath(innerItem);
            return;
        }

        foreach (var component in element.Components)
        {
            if (component is ComponentBinding binding && binding != this)
            {
                UpdatePath(binding);
            }
        }

        foreach (var child in element.Children)
        {
            UpdatePathsIn(child);
        }
    }

    private void UpdatePath(ComponentBinding binding)
    {
        binding.Init();
        binding.context ??= context;
        if (path.Length > 0 && binding.OriginalPath.Length > 0)
        {
            binding.ContextPath = $"{path}.{binding.OriginalPath}";
        }
    }
}
