using Nexo;

namespace Quenza.Nexo.IAP;

/// <summary>The scene object that receives the callbacks of the payment plug-in and passes each one to its registered handler.</summary>
public class CallbackManager : Component, INativeMessageReceiver
{
    public const string GAME_OBJECT_NAME = "CallbackManager";

    private static readonly Dictionary<string, Action<CallbackResponse>> Callbacks = new(StringComparer.Ordinal);
    private static CallbackManager? _instance;

    static CallbackManager() => StaticState.OnReset(static () =>
    {
        Callbacks.Clear();
        _instance = null;
    });

    /// <summary>The only instance, created on first use.</summary>
    public static CallbackManager Instance
    {
        get
        {
            if (!_instance.Exists())
            {
                var sceneObject = SceneObject.Create(GAME_OBJECT_NAME);
                sceneObject.KeepAcrossScenes();
                _instance = sceneObject.Add<CallbackManager>();
            }

            return _instance;
        }
    }

    /// <summary>
    /// Registers a handler for the payment plug-in's callback with this name. Does nothing if there is already a handler.
    /// </summary>
    public static void RegisterCallback(string? name, Action<CallbackResponse>? callback)
    {
        if (name == null || callback == null)
        {
            Warn("Name or callback was null.");
            return;
        }

        if (Callbacks.TryAdd(name, callback))
        {
            Log("Callback successfully added.");
        }
        else
        {
            Warn($"The callback {name} already has a handler.");
        }
    }

    public static void UnregisterCallback(string? name)
    {
        if (name == null)
        {
            Warn("Name was null.");
        }
        else if (Callbacks.Remove(name))
        {
            Log("Callback successfully removed.");
        }
        else
        {
            Warn($"Could not remove {name} from callbacks.");
        }
    }

    /// <summary>Unregisters the given handler. If another handler is registered under the name, it stays.</summary>
    public static void UnregisterCallback(string name, Action<CallbackResponse> callback)
    {
        if (Callbacks.GetValueOrDefault(name) == callback)
        {
            UnregisterCallback(name);
        }
    }

    public bool TryHandleMessage(string method, string text)
    {
        if (method != nameof(InvokeCallback))
        {
            return false;
        }

        InvokeCallback(text);
        return true;
    }

    /// <summary>Passes a callback of the payment plug-in to its registered handler.</summary>
    /// <exception cref="FormatException">The text is not valid JSON or has no callback ID.</exception>
    public void InvokeCallback(string jsonResponse)
    {
        var response = RecordJson.Read<CallbackResponse>(jsonResponse);
        if (response?.callbackId is not { } callbackId)
        {
            throw new FormatException("The payment plug-in sent a callback without an ID.");
        }

        if (Callbacks.TryGetValue(callbackId, out var callback))
        {
            callback(response);
        }
        else
        {
            Warn($"Could not find callback with id {callbackId}");
        }
    }

    private static void Log(string message) => EngineConsole.Log($"{nameof(CallbackManager)}: {message}");

    private static void Warn(string message) => EngineConsole.LogWarning($"{nameof(CallbackManager)}: {message}");
}
