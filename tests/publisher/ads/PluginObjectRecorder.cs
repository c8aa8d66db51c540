using Outside.Phone;

namespace Publisher.Tests.Ads;

/// <summary>Records the objects that the ad plugin creates, and counts the objects that are destroyed.</summary>
internal sealed class PluginObjectRecorder(JavaClass plugin) : JavaClass
{
    /// <summary>The hash codes of all created objects, in order. The plugin's messages refer to objects by their hash codes.</summary>
    public List<int> CreatedHashCodes { get; } = [];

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
        CreatedHashCodes.Add(createdObject.Call<int>("hashCode"));
        return createdObject;
    }
}
