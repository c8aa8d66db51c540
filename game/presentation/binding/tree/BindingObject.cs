using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>Observes the value at a path of a <see cref="Context"/>.</summary>
public sealed class BindingObject
{
    private DataNode? _node;

    /// <summary>Raised with each new value at <see cref="path"/>.</summary>
    public event Action<object?>? OnValueChangedEvent;

    public string path { get; private set; } = "";

    private string NodeId => _node?.NodeId ?? path;

    public Context? targetContext { get; private set; }

    /// <summary>The latest value at <see cref="path"/>.</summary>
    public object? value { get; private set; }

    public bool isInited { get; private set; }

    public void Init(string path, Context context)
    {
        Observe(path, context);
        isInited = true;
    }

    public void SetPath(string newPath) => Observe(newPath, targetContext);

    public void SetContext(Context newContext) => Observe(path, newContext);

    public void OnValueChanged(object? newValue)
    {
        value = newValue;
        SafeInvoker.Raise(OnValueChangedEvent, newValue);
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
            return DataNode.ConvertValue<T>(value, NodeId);
        }
        catch (Exception e) when (IsConversionError(e))
        {
            LogConversionError(e);
            return default;
        }
    }

    /// <inheritdoc cref="GetValue{T}"/>
    public object? GetValue(Type type)
    {
        try
        {
            return DataNode.ConvertValue(value, type, NodeId);
        }
        catch (Exception e) when (IsConversionError(e))
        {
            LogConversionError(e);
            return DataNode.GetDefaultValue(type);
        }
    }

    /// <summary>Stops observing the path.</summary>
    public void StopObserving() => _node?.OnValueChanged -= OnNodeChanged;

    private void Observe(string newPath, Context? newContext)
    {
        StopObserving();
        path = newPath;
        targetContext = newContext;
        _node = newContext?.GetDataNode(newPath);
        _node?.OnValueChanged += OnNodeChanged;
        value = _node?.GetValue();
    }

    /// <summary>
    /// Passes on the node's current value instead of the raised one, which is outdated if an earlier listener has changed the node.
    /// </summary>
    private void OnNodeChanged(object? raisedValue) => OnValueChanged(_node!.GetValue());

    private static bool IsConversionError(Exception exception) =>
        exception is InvalidCastException or FormatException or OverflowException;

    private void LogConversionError(Exception exception) => EngineConsole.LogError($"'{path}': {exception.Message}");
}
