namespace Nexo;

/// <summary>A component that receives messages from native plug-ins.</summary>
public interface INativeMessageReceiver
{
    /// <summary>Handles a message from a native plug-in. Returns false if the component has no method with the given name.</summary>
    bool TryHandleMessage(string method, string text);
}

/// <summary>Sends messages from native plug-ins to scene objects.</summary>
public static class NativeMessages
{
    /// <summary>Sends a message to the scene object with the given name. Can be called from any thread.</summary>
    /// <remarks>Messages are handled on the main thread, in the order in which they were sent.</remarks>
    public static void Send(string objectName, string method, string text) => MainThread.Post(() => Deliver(objectName, method, text));

    private static void Deliver(string objectName, string method, string text)
    {
        foreach (var component in SceneObject.Find(objectName)?.Components ?? [])
        {
            if (component is INativeMessageReceiver receiver && receiver.TryHandleMessage(method, text))
            {
                return;
            }
        }

        EngineConsole.LogWarning($"Ignored the native message '{method}' because no object named '{objectName}' handles it.");
    }
}
