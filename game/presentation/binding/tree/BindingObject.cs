using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>Follows one path of a tree for a part of the interface.</summary>
public sealed class BindingObject
{
    private DataNode? _node;

    /// <summary>Told of each new value at the path.</summary>
    public event Action<object?>? OnValueChangedEvent;

    public string path { get; private set; } = "";

    private string NodeId => _node?.NodeId ?? path;

    public Context? targetContext { get; private set; }

    /// <summary>The last value that was seen at the path.</summary>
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

    /// <summary>Ends following, for good when the part of the interface goes.</summary>
    public void Release() => _node?.OnValueChanged -= Look;

    private void Follow(string newPath, Context? newContext)
    {
        Release();
        (path, targetContext) = (newPath, newContext);
        _node = newContext?.GetDataNode(newPath);
        _node?.OnValueChanged += Look;
        value = _node?.GetValue();
    }

    /// <summary>A listener before this one may have written again; what is told then is old.</summary>
    private void Look(object? told) => OnValueChanged(_node!.GetValue());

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
