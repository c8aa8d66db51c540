/*
 * Builds a ReleaseInfo by searching loaded assemblies for PackageInfo classes and reading their
 * version constants through reflection. GetInfo drops assemblies with excluded name prefixes and
 * splits the rest by name: an SDK assembly yields at most one class, found from its own name,
 * while the others are searched for the remaining known packages. CreateReleaseInfo then turns the
 * classes into package entries and one release version. Results are not cached, so each call to
 * GetInfo searches again.
 */
using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core;

/// <summary>Finds the SDK packages included in the running program.</summary>
public static class QdkReleaseInfo
{
    /// <summary>
    /// Used as the release version when no class that was found supplies one, and as the default of
    /// ReleaseInfo.QdkVersion.
    /// </summary>
    public static Version CurrentQdkVersion { get; } = new(2025, 1, 0);

    public static ReleaseInfo GetInfo()
    {
        Assembly[] assemblies = [.. AssemblyRegistry.GetAssemblies().Where(static assembly => !IsExcluded(assembly))];
        var qdkAssemblies = assemblies.Where(IsQdkAssembly);
        Assembly[] otherAssemblies = [.. assemblies.Where(static assembly => !IsQdkAssembly(assembly))];
        // Stored as an array because the query below scans it once for each known class name.
        Type[] qdkPackageInfos = [.. qdkAssemblies.Select(FindPackageInfo).OfType<Type>()];

        // Other assemblies can contain several packages, so they are searched for every known package that has not been found yet.
        var otherPackageInfos = PackageDataManager.GetPackageNamesAndIds()
            .Select(static package => package.Value)
            .Where(className => qdkPackageInfos.All(packageInfo => packageInfo.FullName != className))
            .Select(className => FindType(otherAssemblies, className))
            .OfType<Type>();
        return CreateReleaseInfo(qdkPackageInfos.Concat(otherPackageInfos));
    }

    private static Type? FindType(IEnumerable<Assembly> assemblies, string fullName) =>
        assemblies.Select(assembly => assembly.GetType(fullName)).FirstOrDefault(static type => type != null);

    private static ReleaseInfo CreateReleaseInfo(IEnumerable<Type> packageInfos)
    {
        var releaseInfo = new ReleaseInfo();
        var releaseVersions = new SortedSet<Version>();
        foreach (var packageInfo in packageInfos)
        {
            // The lookup key is the full class name, so "Quenza.Core.PackageInfo", at index 4 of
            // the package list, gives "AE". A class without an ID adds no package entry, but its
            // ReleaseVersion still counts below.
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

        // The highest version wins if packages disagree. Max is null for an empty set.
        releaseInfo.QdkVersion = releaseVersions.Max ?? CurrentQdkVersion;
        return releaseInfo;
    }

    /// <summary>Returns the PackageInfo class of an SDK assembly, or null if the assembly has none.</summary>
    private static Type? FindPackageInfo(Assembly assembly)
    {
        // Requires a name accepted by IsQdkAssembly, because both ends are cut off by length:
        // "Quenza.Core.Tasks.Source" becomes "Core.Tasks", which leads to
        // "Quenza.Core.Tasks.PackageInfo".
        var assemblyName = GetAssemblyName(assembly);
        var assemblyKey = assemblyName[PackageDataManager.QdkAssemblyPrefix.Length..^PackageDataManager.QdkAssemblySuffix.Length];
        var packageInfo = assembly.GetType($"Quenza.{assemblyKey}.PackageInfo");
        if (packageInfo != null)
        {
            return packageInfo;
        }

        var className = PackageDataManager.GetClassNameForAssemblyKey(assemblyKey);
        return className == null ? null : assembly.GetType(className);
    }

    private static bool IsExcluded(Assembly assembly) =>
        PackageDataManager.AssemblyPrefixFilter.Any(prefix => GetAssemblyName(assembly).StartsWith(prefix, StringComparison.Ordinal));

    private static bool IsQdkAssembly(Assembly assembly) =>
        GetAssemblyName(assembly).StartsWith(PackageDataManager.QdkAssemblyPrefix, StringComparison.Ordinal)
        && GetAssemblyName(assembly).EndsWith(PackageDataManager.QdkAssemblySuffix, StringComparison.Ordinal);

    private static string GetAssemblyName(Assembly assembly) => assembly.GetName().Name ?? "";

    /// <summary>
    /// Gives null if the public field is missing, is not a string or does not parse as a version,
    /// so callers can fall back with "??".
    /// </summary>
    private static Version? ReadVersion(Type packageInfo, string constantName) =>
        Version.TryParse(packageInfo.GetField(constantName)?.GetValue(null) as string, out var version) ? version : null;
}
