using System.Reflection;

namespace Quenza.Core.QLogger;

/// <summary>Lists the assemblies that are searched for optional types.</summary>
/// <remarks>
/// The runtime lists an assembly only after its first use. An assembly with optional types must therefore be added here before the first
/// log message.
/// </remarks>
public static class CodeModules
{
    private static readonly List<Assembly> Added = [typeof(CodeModules).Assembly];

    public static void Add(Assembly module)
    {
        lock (Added)
        {
            Added.Add(module);
        }
    }

    /// <summary>Returns the added assemblies, followed by all other assemblies that are loaded at this moment.</summary>
    public static IReadOnlyList<Assembly> Snapshot()
    {
        lock (Added)
        {
            return [.. Added.Concat(AppDomain.CurrentDomain.GetAssemblies()).Distinct()];
        }
    }
}
