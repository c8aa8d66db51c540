using Outside.Phone;

namespace Publisher.Tests.Ads;

/// <summary>Notes the codes of all objects that the plug-in hands out, and how many it gets back.</summary>
internal sealed class Recorder(JavaClass plugin, List<int> codes) : JavaClass
{
    public int Destroyed { get; private set; }

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        Destroyed += method.StartsWith("destroy", StringComparison.Ordinal) ? 1 : 0;
        if (!method.StartsWith("create", StringComparison.Ordinal))
        {
            return plugin.Invoke(method, arguments);
        }

        var made = plugin.CallStatic<JavaObject>(method, arguments)!;
        codes.Add(made.Call<int>("hashCode"));
        return made;
    }
}
