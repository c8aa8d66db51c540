using Outside.Phone;

namespace Publisher.Tests.Ads;

/// <summary>Notes the codes of all objects that the plug-in hands out.</summary>
internal sealed class Recorder(JavaClass plugin, List<int> codes) : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (!method.StartsWith("create", StringComparison.Ordinal))
        {
            return plugin.Invoke(method, arguments);
        }

        var made = plugin.CallStatic<JavaObject>(method, arguments)!;
        codes.Add(made.Call<int>("hashCode"));
        return made;
    }
}
