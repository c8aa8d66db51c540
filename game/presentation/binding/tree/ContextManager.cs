using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>All trees of values by their names. Nobody has to hand them in: they are looked for when one is missing.</summary>
public sealed class ContextManager
{
    private readonly Dictionary<string, Context> _registeredContexts = new(StringComparer.Ordinal);

    static ContextManager() => ProcessState.OnReset(static () => Inst = new ContextManager());

    public static ContextManager Inst { get; private set; } = new();

    /// <summary>The tree of that name, or none when no part of the scene carries it.</summary>
    public Context? this[string id]
    {
        get
        {
            if (!_registeredContexts.ContainsKey(id))
            {
                RegisterAllContexts();
            }

            return _registeredContexts.GetValueOrDefault(id);
        }
    }

    public void Init() => RegisterAllContexts();

    /// <summary>Takes in all trees that the scene carries now.</summary>
    public void RegisterAllContexts()
    {
        foreach (var context in Scene.FindAll<Context>())
        {
            RegisterContext(context.ContextName, context);
            EngineConsole.Log($"Found and registered context with name: {context.ContextName} in ContextManager");
        }
    }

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

    /// <summary>Frees the name of a tree that is gone, if it had one.</summary>
    internal void Forget(Context context)
    {
        if (_registeredContexts.GetValueOrDefault(context.ContextName) == context)
        {
            DeregisterContext(context.ContextName);
        }
    }
}
