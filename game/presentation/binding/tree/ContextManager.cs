using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>Finds contexts by name. Unregistered contexts are searched for in the scene.</summary>
public sealed class ContextManager
{
    private readonly Dictionary<string, Context> _registeredContexts = new(StringComparer.Ordinal);

    static ContextManager() => StaticState.OnReset(static () => Inst = new ContextManager());

    public static ContextManager Inst { get; private set; } = new();

    /// <summary>Returns the context with the given name, or null if the scene has none.</summary>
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

    /// <summary>Finds all contexts in the scene, and registers each of them under its name.</summary>
    public void RegisterAllContexts()
    {
        foreach (var context in Scene.FindAll<Context>())
        {
            RegisterContext(context.ContextName, context);
            EngineConsole.Log($"Found and registered context with name: {context.ContextName} in ContextManager");
        }
    }

    /// <summary>Registers a context. Returns false if the name is already in use.</summary>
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
        var wasRegistered = _registeredContexts.Remove(id);
        if (!wasRegistered)
        {
            EngineConsole.LogWarning($"Warning: Context with id: {id} has not been registered.");
        }

        return wasRegistered;
    }

    /// <summary>Removes a destroyed context, if it was registered.</summary>
    internal void RemoveDestroyedContext(Context context)
    {
        if (_registeredContexts.GetValueOrDefault(context.ContextName) == context)
        {
            DeregisterContext(context.ContextName);
        }
    }
}
