using System.Reflection;

namespace Quenza.Core.QLogger;

/// <summary>Lists the assemblies to search for optional types.</summary>
/// <remarks>
/// The runtime lists an assembly only after its first use. An assembly with optional types must therefore be added here before the first
/// log message.
/// </remarks>
public static class AssemblyRegistry
{
    private static readonly List<Assembly> AddedAssemblies = [typeof(AssemblyRegistry).Assembly];

    public static void Add(Assembly assembly)
    {
        lock (AddedAssemblies)
        {
            AddedAssemblies.Add(assembly);
        }
    }

    /// <summary>Returns the assemblies added with <see cref="Add"/>, followed by all other assemblies that are currently loaded.</summary>
    public static IReadOnlyList<Assembly> GetAssemblies()
    {
        lock (AddedAssemblies)
        {
            return [.. AddedAssemblies.Concat(AppDomain.CurrentDomain.GetAssemblies()).Distinct()];
        }
    }
}
