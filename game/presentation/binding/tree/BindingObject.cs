using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>Observes the value at a path of a <see cref="Context"/>.</summary>
public sealed class BindingObject
{
    private DataNode? _node;

    /// <summary>Raised with each new value at the path.</summary>
    public event Action<object?>? OnValueChangedEvent;

    public string path { get; private set; } = "";

    private string NodeId => _node?.NodeId ?? path;

    public Context? targetContext { get; private set; }

    /// <summary>The latest value at the path.</summary>
    public object? value { get; private set; }

    public bool isInited { get; private set; }

    public void Init(string path, Context context)
    {
        Follow(path, context);
        isInited = true;
    }

    public void SetPath(string newPath) => Follow(newPath, targetContext);

    public void SetContext(Context newContext) => Follow(path, newContext);

    public void OnValueChanged(object? newValue)
    {
        value = newValue;
        Guard.Raise(OnValueChangedEvent, newValue);
    }

    /// <summary>Adds a listener, and then calls all listeners with the current value.</summary>
    public void RegisterValueChangedListener(Action<object?> listener)
    {
        OnValueChangedEvent += listener;
        OnValueChanged(value);
    }

    public void DeregisterValueChangedListener(Action<object?> listener) => OnValueChangedEvent -= listener;

    /// <summary>
    /// Returns the value, converted to another type. If that is impossible, logs an error and returns the type's default value.
    /// </summary>
    public T? GetValue<T>()
    {
        try
        {
            return DataNode.Read<T>(value, NodeId);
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
            return DataNode.Read(value, type, NodeId);
        }
        catch (Exception e) when (Report(e))
        {
            return DataNode.EmptyValue(type);
        }
    }

    /// <summary>Stops observing the path.</summary>
    public void Release() => _node?.OnValueChanged -= Look;

    private void Follow(string newPath, Context? newContext)
    {
        Release();
        path = newPath;
        targetContext = newContext;
        _node = newContext?.GetDataNode(newPath);
        _node?.OnValueChanged += Look;
        value = _node?.GetValue();
    }

    /// <summary>Reads the value again, because an earlier listener may have changed it since the event was raised.</summary>
    private void Look(object? raisedValue) => OnValueChanged(_node!.GetValue());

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
