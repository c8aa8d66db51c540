using Nexo;
using Vrelworks.DataBinding.Core;

/// <summary>Shows a value of the tree in a part of the interface. What is hidden catches up when it is shown again.</summary>
public abstract class ComponentBinding : Component
{
    private string? _origPath;

    /// <summary>Where the value stands; in an item of a list, seen from the item.</summary>
    public string path = "";

    /// <summary>The tree; when left out, the one that the nearest object above carries.</summary>
    public Context? context;

    public string ContextPath
    {
        get => path;
        set
        {
            if (!string.IsNullOrEmpty(value) && value != path)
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
            if (value != null && value != context)
            {
                context = value;
                bindingObject?.SetContext(value);
                OnRefreshComponent();
            }
        }
    }

    /// <summary>The path as it was written down.</summary>
    public string OriginalPath => _origPath ?? path;

    protected BindingObject? bindingObject { get; private set; }

    /// <summary>Whether the value counts also while the part is hidden, since it is what shows and hides it.</summary>
    protected virtual bool FollowsWhileHidden => false;

    /// <summary>Remembers the path as it was written down; once.</summary>
    public void Init() => _origPath ??= path;

    protected override void OnCreated()
    {
        context ??= Object.GetInParents<Context>();
        if (context == null)
        {
            EngineConsole.LogWarning($"Error: Unable to find context object in item: {Object.Name} ");
            return;
        }

        bindingObject = new BindingObject(path, context);
        if (FollowsWhileHidden)
        {
            bindingObject.RegisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnEnabled()
    {
        if (!FollowsWhileHidden)
        {
            bindingObject?.RegisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnDisabled()
    {
        if (!FollowsWhileHidden)
        {
            bindingObject?.DeregisterValueChangedListener(OnBindingValueChangedEvent);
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
    }

    protected override void OnRefreshComponent()
    {
        if (bindingObject != null && (IsActive || FollowsWhileHidden))
        {
            OnBindingValueChangedEvent(bindingObject.value);
        }
    }

    /// <summary>The resource to which a text such as "@ui/coin" leads.</summary>
    protected virtual TData? LoadResource(string path) => default;

    protected override void OnBindingValueChangedEvent(object? newValue)
    {
        if (newValue is string { Length: > 0 } link && link[0] == ResourceLink)
        {
            EngineConsole.Log($"Processing resource link string: {link} in Context");
            context!.SetValue(path, LoadResource(link[1..]));
            return;
        }

        OnValueChanged(newValue is TData value ? value : bindingObject!.GetValue<TData>());
    }

    protected abstract void OnValueChanged(TData? newValue);
}
