using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>Follows one path of a tree for a part of the interface.</summary>
public sealed class BindingObject
{
    private DataNode? _node;

    /// <summary>Told of each new value at the path.</summary>
    public event Action<object?>? OnValueChangedEvent;

    public string path { get; private set; } = "";

    public Context? targetContext { get; private set; }

    /// <summary>What stands at the path now.</summary>
    public object? value => _node?.GetValue();

    public bool isInited { get; private set; }

    public void Init(string path, Context context)
    {
        Follow(path, context);
        isInited = true;
    }

    public void SetPath(string newPath) => Follow(newPath, targetContext);

    public void SetContext(Context newContext) => Follow(path, newContext);

    public void OnValueChanged(object? newValue) => Guard.Raise(OnValueChangedEvent, newValue);

    /// <summary>Adds a listener for all later values, and tells all listeners of the present one.</summary>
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
            return _node == null ? default : _node.GetValue<T>();
        }
        catch (Exception e) when (Report(e))
        {
            return default;
        }
    }

    /// <inheritdoc cref="GetValue{T}"/>
    public object? GetValue(Type type)
    {
        try
        {
            return _node == null ? DataNode.EmptyValue(type) : _node.GetValue(type);
        }
        catch (Exception e) when (Report(e))
        {
            return DataNode.EmptyValue(type);
        }
    }

    /// <summary>Ends following, for good when the part of the interface goes.</summary>
    public void Release() => _node?.OnValueChanged -= OnValueChanged;

    private void Follow(string newPath, Context? newContext)
    {
        Release();
        (path, targetContext) = (newPath, newContext);
        _node = newContext?.GetDataNode(newPath);
        _node?.OnValueChanged += OnValueChanged;
    }

    private bool Report(Exception failure)
    {
        var isConversion = failure is InvalidCastException or FormatException or OverflowException;
        if (isConversion)
        {
            EngineConsole.LogError($"'{path}': {failure.Message}");
        }

        return isConversion;
    }
}
