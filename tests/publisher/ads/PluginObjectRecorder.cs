using Outside.Phone;

namespace Publisher.Tests.Ads;

/// <summary>Notes the codes of all objects that the plug-in hands out, and how many it gets back.</summary>
internal sealed class PluginObjectRecorder(JavaClass plugin, List<int> hashCodes) : JavaClass
{
    public int DestroyedCount { get; private set; }

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        DestroyedCount += method.StartsWith("destroy", StringComparison.Ordinal) ? 1 : 0;
        if (!method.StartsWith("create", StringComparison.Ordinal))
        {
            return plugin.Invoke(method, arguments);
        }

        var createdObject = plugin.CallStatic<JavaObject>(method, arguments)!;
        hashCodes.Add(createdObject.Call<int>("hashCode"));
        return createdObject;
    }
}
