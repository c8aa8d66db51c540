using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core;

/// <summary>Finds the SDK packages that are part of the running program.</summary>
public static class QdkReleaseInfo
{
    public static Version CurrentQdkVersion { get; } = new(2025, 1, 0);

    public static ReleaseInfo GetInfo()
    {
        var assemblies = CodeModules.Snapshot().Where(static assembly => !IsForeign(assembly)).ToLookup(IsQdkModule);
        var qdkAssemblies = assemblies[true];
        var otherAssemblies = assemblies[false];

        Type[] qdkPackages = [.. qdkAssemblies.Select(FindInfo).OfType<Type>()];
        var otherPackages = PackageDataManager.GetPackageNamesAndIds()
            .Where(package => qdkPackages.All(packageInfo => packageInfo.FullName != package.Value))
            .Select(package => otherAssemblies.Select(assembly => assembly.GetType(package.Value)).FirstOrDefault(static type => type != null))
            .OfType<Type>();
        return Examine(qdkPackages.Concat(otherPackages));
    }

    private static ReleaseInfo Examine(IEnumerable<Type> packageInfos)
    {
        var releaseInfo = new ReleaseInfo();
        var releaseVersions = new SortedSet<Version>();
        foreach (var packageInfo in packageInfos)
        {
            var packageId = PackageDataManager.GetPackageId(packageInfo.FullName!);
            var packageVersion = packageId == null ? null : ReadVersion(packageInfo, "PackageVersion");
            if (packageId != null && packageVersion != null)
            {
                releaseInfo.AddPackage(new PackageVersionIdentifier(packageVersion, packageId));
            }

            var releaseVersion = ReadVersion(packageInfo, "ReleaseVersion") ?? packageVersion;
            if (releaseVersion != null)
            {
                releaseVersions.Add(releaseVersion);
            }
        }

        releaseInfo.QdkVersion = releaseVersions.Max ?? CurrentQdkVersion;
        return releaseInfo;
    }

    /// <summary>Returns the PackageInfo class of an SDK assembly, or null if the assembly has none.</summary>
    private static Type? FindInfo(Assembly assembly)
    {
        var assemblyKey = NameOf(assembly)[PackageDataManager.QdkAssemblyPrefix.Length..^PackageDataManager.QdkAssemblySuffix.Length];
        var packageInfo = assembly.GetType($"Quenza.{assemblyKey}.PackageInfo");
        if (packageInfo != null)
        {
            return packageInfo;
        }

        var className = PackageDataManager.GetClassNameForAssemblyKey(assemblyKey);
        return className == null ? null : assembly.GetType(className);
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
