using Outside.Phone;

namespace Publisher.Tests.Ads;

/// <summary>Records the hash codes of the objects that the plugin creates, and counts the objects that are destroyed.</summary>
internal sealed class PluginObjectRecorder(JavaClass plugin, List<int> hashCodes) : JavaClass
{
    public int DestroyedCount { get; private set; }

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (method.StartsWith("destroy", StringComparison.Ordinal))
        {
            DestroyedCount++;
        }

        if (!method.StartsWith("create", StringComparison.Ordinal))
        {
            return plugin.Invoke(method, arguments);
        }

        var createdObject = plugin.CallStatic<JavaObject>(method, arguments)!;
        hashCodes.Add(createdObject.Call<int>("hashCode"));
        return createdObject;
    }
}
