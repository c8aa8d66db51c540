using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>The root of a list's item: all bindings below it find their values below the path of the item.</summary>
public class ListItemComponentBinding : ComponentBinding
{
    private string _passedOn = "";

    protected override void OnCreated() => OnRefreshComponent();

    protected override void OnRefreshComponent()
    {
        if (path != _passedOn)
        {
            _passedOn = path;
            PassOn(Object);
        }
    }

    private void PassOn(SceneObject part)
    {
        if (part.Get<ListItemComponentBinding>() is { } inner && inner != this)
        {
            Place(inner);
            return;
        }

        foreach (var component in part.Components)
        {
            if (component is ComponentBinding child && child != this)
            {
                Place(child);
            }
        }

        foreach (var below in part.Children)
        {
            PassOn(below);
        }
    }

    private void Place(ComponentBinding child)
    {
        child.Init();
        child.context ??= context;
        if (child.OriginalPath.Length > 0)
        {
            child.ContextPath = $"{path}.{child.OriginalPath}";
        }
    }
}
