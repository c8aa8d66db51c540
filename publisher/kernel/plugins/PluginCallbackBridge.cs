using System.Globalization;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Json = Quenza.Core.JsonUtil.Json;

namespace Quenza.Core.NexoUtil;

/// <summary>Passes the results of native plug-ins to the callers that requested them.</summary>
/// <remarks>
/// The caller registers a callback and passes its ID to the plug-in. The plug-in then sends a message with this ID and the result to this
/// component.
/// </remarks>
public class PluginCallbackBridge : Component, INativeMessageReceiver
{
    public const string SceneObjectName = "PluginCallbackBridge";

    private const int MaxCallbacks = 1024;
    private static readonly Lock CallbacksLock = new();
    private static PluginCallbackBridge? _instance;
    private readonly Dictionary<string, PluginCallback> _callbacks = new(StringComparer.Ordinal);
    private int _lastCallbackId;

    static PluginCallbackBridge() => StaticState.OnReset(() => _instance = null);

    /// <summary>The singleton instance. It is created on first access, which must be on the main thread.</summary>
    public static PluginCallbackBridge Instance
    {
        get
        {
            lock (CallbacksLock)
            {
                if (!_instance.Exists())
                {
                    var sceneObject = SceneObject.Create(SceneObjectName);
                    sceneObject.KeepAcrossScenes();
                    _instance = sceneObject.Add<PluginCallbackBridge>();
                }

                return _instance;
            }
        }
    }

    /// <summary>Registers a callback for plug-in results and returns the callback's ID.</summary>
    /// <remarks>
    /// Can be called from any thread once <see cref="Instance"/> has been accessed. If too many callbacks are registered, logs an error and
    /// returns an unused ID.
    /// </remarks>
    /// <param name="keepRegisteredOnCallback">Whether the callback stays registered after the first result.</param>
    public static string? RegisterPluginCallback(Action<PluginCallbackResult> callback, bool keepRegisteredOnCallback)
    {
        if (!Preconditions.NotNull(callback))
        {
            return null;
        }

        string id;
        bool isRegistered;
        lock (CallbacksLock)
        {
            var bridge = Instance;
            bridge._lastCallbackId++;
            id = bridge._lastCallbackId.ToString(CultureInfo.InvariantCulture);
            isRegistered = bridge._callbacks.Count < MaxCallbacks;
            if (isRegistered)
            {
                bridge._callbacks.Add(id, new PluginCallback(keepRegisteredOnCallback, callback));
            }
        }

        if (isRegistered)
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

    /// <summary>Removes a callback. Returns false if the callback was not registered. Can be called from any thread.</summary>
    public static bool UnregisterCallback(string callbackId)
    {
        if (!Preconditions.NotNull(callbackId))
        {
            return false;
        }

        bool isRemoved;
        lock (CallbacksLock)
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

    /// <summary>Handles a plug-in message: a JSON object with "callbackId" and, optionally, "data" and "error".</summary>
    public void InvokeCallback(string rawResponse)
    {
        if (Json.Deserialize(rawResponse) is not IDictionary<string, object?> response)
        {
            Log<PluginCallbackBridge>.Error("Could not deserialize to JSON.");
            return;
        }

        var callbackId = CollectionsUtil.GetString(response, "callbackId", defaultValue: null);
        if (callbackId == null)
        {
            Log<PluginCallbackBridge>.Error("CallbackId was null.");
            return;
        }

        response.TryGetValue("data", out var data);
        response.TryGetValue("error", out var error);

        var callback = TakeCallback(callbackId);
        if (callback == null)
        {
            Log<PluginCallbackBridge>.Warn(
                "Callback with ID {0} cannot be found. This may have been unregistered purposely, but notifying just in case not. "
                + "Called with data: {1}, error: {2}",
                callbackId,
                data,
                error);
            return;
        }

        // Invoke the callback outside the lock, because it may wait for another thread that registers a callback.
        callback(new PluginCallbackResult(callbackId, data, error));
        Log<PluginCallbackBridge>.Trace("Plugin callback with id: " + callbackId + " invoked");
    }

    protected override void OnCreated()
    {
        lock (CallbacksLock)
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
        lock (CallbacksLock)
        {
            if (_instance == this)
            {
                _instance = null;
            }
        }
    }

    /// <summary>Returns the callback with the given ID, and unregisters it unless it expects further results.</summary>
    private Action<PluginCallbackResult>? TakeCallback(string id)
    {
        lock (CallbacksLock)
        {
            if (!_callbacks.TryGetValue(id, out var registration))
            {
                return null;
            }

            if (!registration.KeepRegisteredOnCallback)
            {
                _callbacks.Remove(id);
            }

            return registration.Callback;
        }
    }

    private readonly record struct PluginCallback(bool KeepRegisteredOnCallback, Action<PluginCallbackResult> Callback);
}
