using System.Collections.Concurrent;

namespace Outside.Phone;

/// <summary>Gives access to Java classes by name. Simulators register their classes here. Can be used from any thread.</summary>
public sealed class JavaBridge
{
    private readonly ConcurrentDictionary<string, JavaClass> _classes = new(StringComparer.Ordinal);

    /// <summary>Registers a class. It replaces any class with the same name.</summary>
    public void Register(string name, JavaClass javaClass) => _classes[NormalizeName(name)] = javaClass;

    /// <summary>Returns a class by its full name, with dots or slashes as separators. Throws an exception if there is none.</summary>
    public JavaClass GetClass(string name) =>
        _classes.TryGetValue(NormalizeName(name), out var javaClass)
            ? javaClass
            : throw new JavaException($"The phone has no class '{name}'.");

    private static string NormalizeName(string name) => name.Replace('/', '.');
}

/// <summary>Thrown when a call of a Java method, field or constructor has failed.</summary>
public sealed class JavaException(string message) : Exception(message);
