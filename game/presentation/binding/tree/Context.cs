using System.Runtime.CompilerServices;
using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>
/// A tree of named values that connects the game with its user interface. The game sets values at paths such as "player.gold", and bindings
/// display them. The context is a component of the object that contains the user interface.
/// </summary>
public partial class Context : Component
{
    private readonly Dictionary<string, DataNode> _nodes = new(StringComparer.Ordinal);

    /// <summary>The name of this context in <see cref="ContextManager"/>.</summary>
    public string contextName = "";

    public string ContextName => contextName;

    public DataNode Root => field ??= new DataNode($"context.{contextName}", null);

    /// <summary>Prepares the context. Does nothing by default.</summary>
    public virtual void Init()
    {
    }

    /// <summary>Sets a value and updates its bindings. Very fast if the value has not changed.</summary>
    public virtual void SetValue<T>(string path, T value) => GetDataNode(path).SetValue(value);

    /// <summary>Sets a string value. A new string is created only if the text has changed.</summary>
    public void SetText(string path, ref DefaultInterpolatedStringHandler text) => GetDataNode(path).SetText(ref text);

    public virtual object? GetValue(string path) => GetDataNode(path).GetValue();

    /// <inheritdoc cref="DataNode.GetValue{T}"/>
    public virtual T? GetValue<T>(string path) => GetDataNode(path).GetValue<T>();

    /// <summary>Adds a listener that receives all future values at a path, and returns the current value.</summary>
    public virtual object? RegisterListener(string path, Action<object?> listener)
    {
        var node = GetDataNode(path);
        node.OnValueChanged += listener;
        return node.GetValue();
    }

    public virtual void DeregisterListener(string path, Action<object?> listener) => GetDataNode(path).OnValueChanged -= listener;

    /// <summary>Returns the node at a path. The node is created if necessary and never removed.</summary>
    public DataNode GetDataNode(string path)
    {
        if (!_nodes.TryGetValue(path, out var node))
        {
            node = Root.FindDataNode(path);
            _nodes[path] = node;
        }

        return node;
    }

    protected override void OnCreated()
    {
        foreach (var source in Object.GetAllInChildren<IValueSource>(true))
        {
            source.ProvideValues(this);
        }
    }

    protected override void OnDestroyed() => ContextManager.Inst.RemoveDestroyedContext(this);
}

/// <summary>
/// A UI component that provides values for the context as soon as the context is created, even while the component is hidden.
/// </summary>
public interface IValueSource
{
    void ProvideValues(Context context);
}
