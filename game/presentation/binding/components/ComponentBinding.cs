using Nexo;
using Vrelworks.DataBinding.Core;

/// <summary>Shows a value of the tree in a part of the interface. What is hidden catches up when it is shown again.</summary>
public abstract class ComponentBinding : Component
{
    private string? _origPath;

    /// <summary>Where the value stands; in an item of a list, seen from the item.</summary>
    public string path = "";

    /// <summary>The tree; when left out, that of the binding found first from here upwards, or the one that the nearest object carries.</summary>
    public Context? context;

    public string ContextPath
    {
        get => path;
        set
        {
            if (!string.IsNullOrEmpty(value))
            {
                path = value;
                bindingObject?.SetPath(value);
                OnRefreshComponent();
            }
        }
    }

    public Context? ComponentContext
    {
        get => context;
        set
        {
            context = value;
            Subscribe();
            OnRefreshComponent();
        }
    }

    /// <summary>The path as it was written down.</summary>
    public string OriginalPath => _origPath ?? path;

    public bool isInitialized => _origPath != null;

    protected BindingObject? bindingObject { get; private set; }

    /// <summary>The binding whose tree is taken over.</summary>
    protected ComponentBinding? parentComponent { get; private set; }

    /// <summary>Whether the value counts also while the part is hidden, since it is what shows and hides it.</summary>
    protected virtual bool FollowsWhileHidden => false;

    /// <summary>Remembers the path as it was written down; once.</summary>
    public void Init() => _origPath ??= path;

    protected override void OnCreated()
    {
        if (context == null)
        {
            parentComponent = Object.GetInParents<ComponentBinding>();
            context = parentComponent?.context ?? Object.GetInParents<Context>();
        }

        if (context == null)
        {
            EngineConsole.LogWarning($"Error: Unable to find context object in item: {Object.Name} ");
        }

        Subscribe();
        if (FollowsWhileHidden)
        {
            bindingObject?.RegisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnEnabled()
    {
        if (!FollowsWhileHidden)
        {
            FindSubscription()?.RegisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnDisabled()
    {
        if (!FollowsWhileHidden)
        {
            FindSubscription()?.DeregisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnDestroyed() => bindingObject?.Release();

    /// <summary>Shows the value anew after the path or the tree has changed.</summary>
    protected virtual void OnRefreshComponent()
    {
    }

    protected virtual void OnBindingValueChangedEvent(object? newValue)
    {
    }

    /// <summary>Follows the path in the present tree, if there is one.</summary>
    private void Subscribe()
    {
        if (context == null)
        {
            return;
        }

        if (bindingObject != null)
        {
            bindingObject.SetContext(context);
            return;
        }

        bindingObject = new BindingObject();
        bindingObject.Init(path, context);
    }

    private BindingObject? FindSubscription()
    {
        if (bindingObject == null)
        {
            EngineConsole.LogWarning($"Warning: BindingObject is NULL in object: {Object.Name}");
            Subscribe();
        }

        return bindingObject;
    }
}

/// <summary>Shows a value in a component of its object.</summary>
/// <typeparam name="TComponent">The component in which the value is shown.</typeparam>
/// <typeparam name="TData">What the value is turned into first.</typeparam>
public abstract class ComponentBinding<TComponent, TData> : ComponentBinding
    where TComponent : class
{
    private const char ResourceLink = '@';

    protected TComponent component { get; private set; } = null!;

    protected override void OnCreated()
    {
        component = Object as TComponent ?? Object.Get<TComponent>()
            ?? throw new InvalidOperationException($"'{Object.Name}' has no {typeof(TComponent).Name} that could show '{path}'.");
        base.OnCreated();
        Show();
    }

    protected override void OnRefreshComponent()
    {
        if (IsActive || FollowsWhileHidden)
        {
            Show();
        }
    }

    /// <summary>The resource to which a text such as "@ui/coin" leads.</summary>
    protected virtual TData? LoadResource(string path) => default;

    protected override void OnBindingValueChangedEvent(object? newValue)
    {
        if (newValue is string { Length: > 0 } link && link[0] == ResourceLink)
        {
            context!.SetValue(path, LoadResource(link[1..]));
            EngineConsole.Log($"Processing resource link string: {link} in Context");
            return;
        }

        OnValueChanged(newValue is TData value ? value : bindingObject!.GetValue<TData>());
    }

    protected abstract void OnValueChanged(TData? newValue);

    private void Show()
    {
        if (bindingObject != null)
        {
            OnBindingValueChangedEvent(bindingObject.value);
        }
    }
}
