using Nexo;
using Vrelworks.DataBinding.Core;

/// <summary>
/// Base class of the components that display a value of a <see cref="Context"/> in the user interface. Hidden objects are updated when they
/// are shown again.
/// </summary>
public abstract class ComponentBinding : Component
{
    private string? _originalPath;

    /// <summary>The context path of the displayed value. In a list item, the path is specified relative to the item's path.</summary>
    public string path = "";

    /// <summary>
    /// The context that contains the value. If null, it is taken from the first binding on this object, or else from the closest context on
    /// this object or its parents.
    /// </summary>
    public Context? context;

    /// <summary>The current path of the value. Setting an empty path has no effect.</summary>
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
            ObservePath();
            OnRefreshComponent();
        }
    }

    /// <summary>The original path, before it was combined with the path of a list item.</summary>
    public string OriginalPath => _originalPath ?? path;

    public bool isInitialized => _originalPath != null;

    protected BindingObject? bindingObject { get; private set; }

    /// <summary>
    /// The first binding on the same object, which may be this binding. Null if <see cref="context"/> was already set when this binding was
    /// created.
    /// </summary>
    protected ComponentBinding? parentComponent { get; private set; }

    /// <summary>
    /// Whether the binding is updated even while its object is hidden. Required for bindings that show or hide their own object.
    /// </summary>
    protected virtual bool UpdatesWhileHidden => false;

    /// <summary>Stores the current path as <see cref="OriginalPath"/>. Only the first call has an effect.</summary>
    public void Init() => _originalPath ??= path;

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

        ObservePath();

        // Other bindings listen only while their object is active, from OnEnabled to OnDisabled.
        if (UpdatesWhileHidden)
        {
            bindingObject?.RegisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnEnabled()
    {
        if (!UpdatesWhileHidden)
        {
            EnsureBindingObject()?.RegisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnDisabled()
    {
        if (!UpdatesWhileHidden)
        {
            EnsureBindingObject()?.DeregisterValueChangedListener(OnBindingValueChangedEvent);
        }
    }

    protected override void OnDestroyed() => bindingObject?.StopObserving();

    /// <summary>Called after the path or the context has changed.</summary>
    protected virtual void OnRefreshComponent()
    {
    }

    protected virtual void OnBindingValueChangedEvent(object? newValue)
    {
    }

    /// <summary>Starts observing the path in the current context, if there is one.</summary>
    private void ObservePath()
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

    private BindingObject? EnsureBindingObject()
    {
        if (bindingObject == null)
        {
            EngineConsole.LogWarning($"Warning: BindingObject is NULL in object: {Object.Name}");
            ObservePath();
        }

        return bindingObject;
    }
}

/// <summary>Base class of the bindings that display their value in a component of the same scene object.</summary>
/// <typeparam name="TComponent">The type of the component that displays the value.</typeparam>
/// <typeparam name="TData">The type that the value is converted to.</typeparam>
public abstract class ComponentBinding<TComponent, TData> : ComponentBinding
    where TComponent : class
{
    private const char ResourcePrefix = '@';

    protected TComponent component { get; private set; } = null!;

    protected override void OnCreated()
    {
        component = Object as TComponent ?? Object.Get<TComponent>()
            ?? throw new InvalidOperationException($"'{Object.Name}' has no {typeof(TComponent).Name} that could show '{path}'.");
        base.OnCreated();
        UpdateComponent();
    }

    protected override void OnRefreshComponent()
    {
        if (IsActive || UpdatesWhileHidden)
        {
            UpdateComponent();
        }
    }

    /// <summary>Loads the resource that a value such as "@ui/coin" refers to. The path does not include the "@".</summary>
    protected virtual TData? LoadResource(string path) => default;

    protected override void OnBindingValueChangedEvent(object? newValue)
    {
        if (newValue is string { Length: > 0 } resourceText && resourceText[0] == ResourcePrefix)
        {
            // The new value, which is the loaded resource, is then reported to this method.
            context!.SetValue(path, LoadResource(resourceText[1..]));
            EngineConsole.Log($"Processing resource link string: {resourceText} in Context");
            return;
        }

        OnValueChanged(newValue is TData value ? value : bindingObject!.GetValue<TData>());
    }

    protected abstract void OnValueChanged(TData? newValue);

    private void UpdateComponent()
    {
        if (bindingObject != null)
        {
            OnBindingValueChangedEvent(bindingObject.value);
        }
    }
}
