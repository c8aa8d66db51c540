namespace Nexo;

/// <summary>A component that takes messages from native plug-ins.</summary>
public interface INativeReceiver
{
    /// <summary>Handles a message; false when there is no such method.</summary>
    bool Receive(string method, string text);
}

/// <summary>Brings messages of native plug-ins to scene objects.</summary>
public static class NativeMessages
{
    /// <summary>Calls a method of the named object's receiver on the main thread, in the order of sending. Any thread.</summary>
    public static void Send(string objectName, string method, string text) => MainThread.Post(() => Deliver(objectName, method, text));

    private static void Deliver(string objectName, string method, string text)
    {
        foreach (var component in SceneObject.Find(objectName)?.Components ?? [])
        {
            if (component is INativeReceiver receiver && receiver.Receive(method, text))
            {
                return;
            }
        }

        EngineConsole.LogWarning($"No one took the message '{method}' for '{objectName}'.");
    }
}
