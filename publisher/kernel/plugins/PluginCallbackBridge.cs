using System.Globalization;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Json = Quenza.Core.JsonUtil.Json;

namespace Quenza.Core.NexoUtil;

/// <summary>
/// Brings the answers of native plug-ins to those who asked. A caller registers a callback and hands its id to the plug-in, which
/// sends it back with the outcome as a message to this component.
/// </summary>
public class PluginCallbackBridge : Component, INativeMessageReceiver
{
    public const string SceneObjectName = "PluginCallbackBridge";

    private const int MaxCallbacks = 1024;
    private static readonly Lock CallbacksGate = new();
    private static PluginCallbackBridge? _instance;
    private readonly Dictionary<string, PluginCallback> _callbacks = new(StringComparer.Ordinal);
    private int _callbackIndex;

    static PluginCallbackBridge() => ProcessState.OnReset(() => _instance = null);

    /// <summary>The one bridge, made on first use; that first use belongs on the main thread.</summary>
    public static PluginCallbackBridge Instance
    {
        get
        {
            lock (CallbacksGate)
            {
                if (!_instance.Exists())
                {
                    var carrier = SceneObject.Create(SceneObjectName);
                    carrier.KeepAcrossScenes();
                    _instance = carrier.Add<PluginCallbackBridge>();
                }

                return _instance;
            }
        }
    }

    /// <summary>Registers a callback for one answer, or for all until it is unregistered, and gives its id. Any thread.</summary>
    public static string? RegisterPluginCallback(Action<PluginCallbackResult> callback, bool keepRegisteredOnCallback)
    {
        if (!Preconditions.NotNull(callback))
        {
            return null;
        }

        string id;
        bool hasRoom;
        lock (CallbacksGate)
        {
            var bridge = Instance;
            id = (++bridge._callbackIndex).ToString(CultureInfo.InvariantCulture);
            hasRoom = bridge._callbacks.Count < MaxCallbacks;
            if (hasRoom)
            {
                bridge._callbacks.Add(id, new PluginCallback(keepRegisteredOnCallback, callback));
            }
        }

        if (hasRoom)
        {
            Log<PluginCallbackBridge>.Trace("Plugin callback with id: " + id + " registered");
        }
        else
        {
            Log<PluginCallbackBridge>.Error(
                "Plugin callback with id: " + id + " was not registered because maximum number of registered callbacks was reached.");
        }

        return id;
    }

    /// <summary>Forgets a callback; false when it was not registered. Any thread.</summary>
    public static bool UnregisterCallback(string callbackId)
    {
        if (!Preconditions.NotNull(callbackId))
        {
            return false;
        }

        bool isRemoved;
        lock (CallbacksGate)
        {
            isRemoved = _instance != null && _instance._callbacks.Remove(callbackId);
        }

        if (isRemoved)
        {
            Log<PluginCallbackBridge>.Trace("Plugin callback with id: " + callbackId + " unregistered");
        }
        else
        {
            Log<PluginCallbackBridge>.Warn("The callback identified by {0} was not found. Did not remove anything.", callbackId);
        }

        return isRemoved;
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

    /// <summary>Takes a plug-in's message: an object with "callbackId" and the optional "data" and "error".</summary>
    public void InvokeCallback(string rawResponse)
    {
        if (Json.Deserialize(rawResponse) is not IDictionary<string, object?> response)
        {
            Log<PluginCallbackBridge>.Error("Could not deserialize to JSON.");
            return;
        }

        if (CollectionsUtil.GetString(response, "callbackId", null) is not { } id)
        {
            Log<PluginCallbackBridge>.Error("CallbackId was null.");
            return;
        }

        response.TryGetValue("data", out var data);
        response.TryGetValue("error", out var error);
        if (Take(id) is not { } callback)
        {
            Log<PluginCallbackBridge>.Warn(
                "Callback with ID {0} cannot be found. This may have been unregistered purposely, but notifying just in case not. "
                + "Called with data: {1}, error: {2}",
                id,
                data,
                error);
            return;
        }

        // Outside the lock: the callback may wait for another thread that registers one.
        callback(new PluginCallbackResult(id, data, error));
        Log<PluginCallbackBridge>.Trace("Plugin callback with id: " + id + " invoked");
    }

    protected override void OnCreated()
    {
        lock (CallbacksGate)
        {
            if (!_instance.Exists())
            {
                _instance = this;
                Object.Name = SceneObjectName;
                return;
            }
        }

        Log<PluginCallbackBridge>.Warn("There should only be one instance of PluginCallbackBridge. Removing this one.");
        Object.DestroyNow();
    }

    protected override void OnDestroyed()
    {
        lock (CallbacksGate)
        {
            if (_instance == this)
            {
                _instance = null;
            }
        }
    }

    private Action<PluginCallbackResult>? Take(string id)
    {
        lock (CallbacksGate)
        {
            if (!_callbacks.TryGetValue(id, out var entry))
            {
                return null;
            }

            if (!entry.KeepRegisteredOnCallback)
            {
                _callbacks.Remove(id);
            }

            return entry.Callback;
        }
    }

    private readonly record struct PluginCallback(bool KeepRegisteredOnCallback, Action<PluginCallbackResult> Callback);
}
