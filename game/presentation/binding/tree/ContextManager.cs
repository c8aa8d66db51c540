using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>All trees of values by their names.</summary>
public sealed class ContextManager
{
    private readonly Dictionary<string, Context> _registeredContexts = new(StringComparer.Ordinal);

    static ContextManager() => ProcessState.OnReset(static () => Inst = new ContextManager());

    public static ContextManager Inst { get; private set; } = new();

    /// <summary>The tree of that name, or none when no part of the scene carries it.</summary>
    public Context? this[string id] => _registeredContexts.GetValueOrDefault(id);

    /// <summary>False when the name is taken; the first one keeps it.</summary>
    public bool RegisterContext(string id, Context context)
    {
        var isNew = _registeredContexts.TryAdd(id, context);
        if (!isNew)
        {
            EngineConsole.LogWarning($"Warning: Context with id: {id} has already been registered.");
        }

        return isNew;
    }

    public bool DeregisterContext(string id)
    {
        var wasKnown = _registeredContexts.Remove(id);
        if (!wasKnown)
        {
            EngineConsole.LogWarning($"Warning: Context with id: {id} has not been registered.");
        }

        return wasKnown;
    }
}
