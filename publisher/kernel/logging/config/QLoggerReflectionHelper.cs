using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Quenza.Core.QLogger;

/// <summary>
/// Finds the optional classes that the logger works with when they are present. It logs nothing, since the logger stands on it.
/// </summary>
public static class QLoggerReflectionHelper
{
    private static readonly IReadOnlyList<Assembly> Modules = CodeModules.Snapshot();

    /// <summary>Makes an instance of the named class; false when there is none or it cannot be made.</summary>
    public static bool TryResolve<T>(string qualifiedTypeName, [NotNullWhen(true)] out T? result, params object[] args)
        where T : class
    {
        result = null;
        try
        {
            result = TryResolveTypeInternal(qualifiedTypeName, out var type) ? Activator.CreateInstance(type, args) as T : null;
        }
        catch (Exception)
        {
            // A class that cannot be made is as good as absent.
        }

        return result != null;
    }

    public static bool TryResolveTypeInternal(string qualifiedTypeName, [NotNullWhen(true)] out Type? type)
    {
        type = Modules.Select(module => module.GetType(qualifiedTypeName)).FirstOrDefault(static found => found != null);
        return type != null;
    }

    public static bool TryResolveStaticMethod(
        Type type, string methodName, Type[] argumentTypes, [NotNullWhen(true)] out MethodInfo? method)
    {
        method = type.GetMethod(methodName, argumentTypes);
        return method != null;
    }
}
