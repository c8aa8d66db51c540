using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core;

/// <summary>Finds the SDK packages that are part of the running program.</summary>
public static class QdkReleaseInfo
{
    public static Version CurrentQdkVersion { get; } = new(2025, 1, 0);

    public static ReleaseInfo GetInfo()
    {
        var modules = CodeModules.Snapshot().Where(static module => !IsForeign(module)).ToLookup(IsQdkModule);
        var (own, others) = (modules[true], modules[false]);
        Type[] found = [.. own.Select(FindInfo).OfType<Type>()];
        var elsewhere = PackageDataManager.GetPackageNamesAndIds()
            .Where(package => found.All(info => info.FullName != package.Value))
            .Select(package => others.Select(module => module.GetType(package.Value)).FirstOrDefault(static info => info != null))
            .OfType<Type>();
        return Examine(found.Concat(elsewhere));
    }

    private static ReleaseInfo Examine(IEnumerable<Type> infos)
    {
        var release = new ReleaseInfo();
        var releases = new SortedSet<Version>();
        foreach (var info in infos)
        {
            Version? version = null;
            if (PackageDataManager.GetPackageId(info.FullName!) is { } id && (version = ReadVersion(info, "PackageVersion")) != null)
            {
                release.AddPackage(new PackageVersionIdentifier(version, id));
            }

            if ((ReadVersion(info, "ReleaseVersion") ?? version) is { } part)
            {
                releases.Add(part);
            }
        }

        release.QdkVersion = releases.Max ?? CurrentQdkVersion;
        return release;
    }

    /// <summary>Returns the PackageInfo class of an SDK assembly, or null if the assembly has none.</summary>
    private static Type? FindInfo(Assembly module)
    {
        var key = NameOf(module)[PackageDataManager.QdkAssemblyPrefix.Length..^PackageDataManager.QdkAssemblySuffix.Length];
        return module.GetType($"Quenza.{key}.PackageInfo")
            ?? (PackageDataManager.GetClassNameForAssemblyKey(key) is { } name ? module.GetType(name) : null);
    }

    private static bool IsForeign(Assembly module) =>
        PackageDataManager.AssemblyPrefixFilter.Any(prefix => NameOf(module).StartsWith(prefix, StringComparison.Ordinal));

    private static bool IsQdkModule(Assembly module) =>
        NameOf(module).StartsWith(PackageDataManager.QdkAssemblyPrefix, StringComparison.Ordinal)
        && NameOf(module).EndsWith(PackageDataManager.QdkAssemblySuffix, StringComparison.Ordinal);

    private static string NameOf(Assembly module) => module.GetName().Name ?? "";

    private static Version? ReadVersion(Type info, string constant) =>
        Version.TryParse(info.GetField(constant)?.GetValue(null) as string, out var version) ? version : null;
}
