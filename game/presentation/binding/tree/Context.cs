using System.Runtime.CompilerServices;
using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>
/// A tree of named values between the game and its interface: the game writes under dotted paths such as "player.gold", and the parts
/// of the interface show what stands there. It lives on the object whose interface it serves.
/// </summary>
public partial class Context : Component
{
    private readonly Dictionary<string, DataNode> _knownNodes = new(StringComparer.Ordinal);

    /// <summary>The name by which the game finds this tree.</summary>
    public string contextName = "";

    public string ContextName => contextName;

    public DataNode Root => field ??= new DataNode($"context.{contextName}", null);

    /// <summary>For trees that have something to prepare.</summary>
    public virtual void Init()
    {
    }

    /// <summary>Writes a value and lets the interface show it; one that is already there costs next to nothing.</summary>
    public virtual void SetValue<T>(string path, T value) => GetDataNode(path).SetValue(value);

    /// <summary>Writes a text that is only put together when it differs from the present one.</summary>
    public void SetText(string path, ref DefaultInterpolatedStringHandler text) => GetDataNode(path).SetText(ref text);

    public virtual object? GetValue(string path) => GetDataNode(path).GetValue();

    /// <inheritdoc cref="DataNode.GetValue{T}"/>
    public virtual T? GetValue<T>(string path) => GetDataNode(path).GetValue<T>();

    /// <summary>Tells a listener of all later values, and the caller the present one.</summary>
    public virtual object? RegisterListener(string path, Action<object?> listener)
    {
        var node = GetDataNode(path);
        node.OnValueChanged += listener;
        return node.GetValue();
    }

    public virtual void DeregisterListener(string path, Action<object?> listener) => GetDataNode(path).OnValueChanged -= listener;

    /// <summary>The node of a path; it comes into being when it is first asked for, and stays.</summary>
    public DataNode GetDataNode(string path)
    {
        if (!_knownNodes.TryGetValue(path, out var node))
        {
            _knownNodes[path] = node = Root.FindDataNode(path);
        }

        return node;
    }

    protected override void OnCreated()
    {
        foreach (var source in Object.GetAllInChildren<IValueSource>(true))
        {
            source.WriteInto(this);
        }
    }

    protected override void OnDestroyed() => ContextManager.Inst.Forget(this);
}

/// <summary>A part of the interface that gives values to the tree as soon as the tree stands, even while the part is hidden.</summary>
public interface IValueSource
{
    void WriteInto(Context context);
}
