using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Quenza.Core.QLogger;

/// <summary>Finds optional classes, which the logger uses only if they are included in the program.</summary>
/// <remarks>Does not write to the log, because the logger itself depends on this class.</remarks>
public static class QLoggerReflectionHelper
{
    private static readonly IReadOnlyList<Assembly> Assemblies = AssemblyRegistry.GetAssemblies();

    /// <summary>Creates an instance of a class. Returns false if the class does not exist or cannot be instantiated.</summary>
    public static bool TryResolve<T>(string qualifiedTypeName, [NotNullWhen(true)] out T? result, params object[] args)
        where T : class
    {
        result = null;
        try
        {
            if (TryResolveTypeInternal(qualifiedTypeName, out var type))
            {
                result = Activator.CreateInstance(type, args) as T;
            }
        }
        catch (Exception)
        {
            // A class that cannot be instantiated is treated like a missing class.
        }

        return result != null;
    }

    public static bool TryResolveTypeInternal(string qualifiedTypeName, [NotNullWhen(true)] out Type? type)
    {
        type = Assemblies.Select(assembly => assembly.GetType(qualifiedTypeName)).FirstOrDefault(static found => found != null);
        return type != null;
    }

    public static bool TryResolveStaticMethod(
        Type type, string methodName, Type[] argumentTypes, [NotNullWhen(true)] out MethodInfo? method)
    {
        method = type.GetMethod(methodName, argumentTypes);
        return method != null;
    }
}
