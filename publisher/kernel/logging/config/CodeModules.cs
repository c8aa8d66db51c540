using System.Reflection;

namespace Quenza.Core.QLogger;

/// <summary>
/// The code modules in which optional types are looked up by their names. The platform lists a module only after its first use,
/// so one that offers such types is added here before the first log line.
/// </summary>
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

    /// <summary>What is known at this moment: the added modules, then all others that are loaded.</summary>
    public static IReadOnlyList<Assembly> Snapshot()
    {
        lock (Added)
        {
            return [.. Added.Concat(AppDomain.CurrentDomain.GetAssemblies()).Distinct()];
        }
    }
}
