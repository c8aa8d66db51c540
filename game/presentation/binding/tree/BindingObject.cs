using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>Follows one path of a tree for a part of the interface.</summary>
public sealed class BindingObject
{
    private Context _targetContext;
    private DataNode _node;

    public BindingObject(string path, Context context)
    {
        this.path = path;
        _targetContext = context;
        _node = Follow();
    }

    private event Action<object?>? OnValueChangedEvent;

    public string path { get; private set; }

    /// <summary>What stands at the path now.</summary>
    public object? value => _node.GetValue();

    public void SetPath(string newPath)
    {
        Release();
        path = newPath;
        _node = Follow();
    }

    public void SetContext(Context newContext)
    {
        Release();
        _targetContext = newContext;
        _node = Follow();
    }

    /// <summary>Tells a listener of the present value and of all later ones.</summary>
    public void RegisterValueChangedListener(Action<object?> listener)
    {
        OnValueChangedEvent += listener;
        OnValueChanged(value);
    }

    public void DeregisterValueChangedListener(Action<object?> listener) => OnValueChangedEvent -= listener;

    /// <summary>The value as another kind; an empty one, with an error in the log, when it cannot become that.</summary>
    public T? GetValue<T>()
    {
        try
        {
            return _node.GetValue<T>();
        }
        catch (Exception e) when (e is InvalidCastException or FormatException or OverflowException)
        {
            EngineConsole.LogError($"'{path}': {e.Message}");
            return default;
        }
    }

    /// <summary>Ends following, for good when the part of the interface goes.</summary>
    public void Release() => _node.OnValueChanged -= OnValueChanged;

    private DataNode Follow()
    {
        var node = _targetContext.GetDataNode(path);
        node.OnValueChanged += OnValueChanged;
        return node;
    }

    private void OnValueChanged(object? newValue) => Guard.Raise(OnValueChangedEvent, newValue);
}
