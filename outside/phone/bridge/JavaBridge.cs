using System.Collections.Concurrent;

namespace Outside.Phone;

/// <summary>
/// The way to everything that a phone's program calls by the name of a Java class. Stand-ins register their names here. Any thread.
/// </summary>
public sealed class JavaBridge
{
    private readonly ConcurrentDictionary<string, JavaClass> _classes = new(StringComparer.Ordinal);

    /// <summary>Puts a class under its name, in place of one that was there.</summary>
    public void Register(string name, JavaClass type) => _classes[WithDots(name)] = type;

    /// <summary>The class of that name, written with dots or with slashes.</summary>
    public JavaClass Bind(string name) =>
        _classes.TryGetValue(WithDots(name), out var type) ? type : throw new JavaException($"The phone has no class '{name}'.");

    private static string WithDots(string name) => name.Replace('/', '.');
}

/// <summary>What went wrong on the other side of the bridge.</summary>
public sealed class JavaException(string message) : Exception(message);
