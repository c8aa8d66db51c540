namespace Quenza.Core;

/// <summary>Lists the known packages and the short IDs that analytics uses for them.</summary>
public static class PackageDataManager
{
    public const string QdkAssemblyPrefix = "Quenza.";
    public const string QdkAssemblySuffix = ".Source";

    private const string PackageInfoSuffix = ".PackageInfo";
    private const int AlphabetLength = 26;

    // The analytics IDs are derived from the order, so new packages must be added at the end.
    private static readonly string[] Packages =
    [
        "Quenza.Authentication",
        "Quenza.Authentication.Facebook",
        "Quenza.Authentication.Facebook.Nexo",
        "Quenza.Content.QLocalization",
        "Quenza.Core",
        "Quenza.Core.ErrorHandling",
        "Quenza.Core.JsonUtil",
        "Quenza.Core.Net",
        "Quenza.Core.Net.Nexo",
        "Quenza.Core.NexoUtil",
        "Quenza.Core.Platform",
        "Quenza.Core.Platform.Nexo",
        "Quenza.Core.QLogger",
        "Quenza.Core.QLogger.Nexo",
        "Quenza.Core.Tasks",
        "Quenza.Core.Tasks.Nexo",
        "Quenza.Core.Util",
        "Quenza.Qdk.Dodarido.Dedididaza",
        "Quenza.Qdk.Durezazi.Duvaz",
        "Quenza.Qdk.Services.Common",
        "Quenza.Qdk.Services.Identity",
        "Quenza.Qdk.Services.Messaging",
        "Quenza.Qdk.Services.Pallix",
    ];

    public static IReadOnlyDictionary<string, string> PackageClassNameToAnalyticsIdDictionary { get; } = Packages
        .Select(static (package, index) => (ClassName: package + PackageInfoSuffix, Id: GetAnalyticsId(index)))
        .ToDictionary(static entry => entry.ClassName, static entry => entry.Id);

    /// <summary>Maps the names of packages, without the prefix "Quenza.", to the full names of their PackageInfo classes.</summary>
    public static IReadOnlyDictionary<string, string> AssemblyKeyToClassNameDictionary { get; } =
        Packages.ToDictionary(static package => package[QdkAssemblyPrefix.Length..], static package => package + PackageInfoSuffix);

    /// <summary>The prefixes of assembly names that indicate that an assembly contains no packages.</summary>
    public static IReadOnlyList<string> AssemblyPrefixFilter { get; } =
        ["Nexo", "System", "Microsoft", "netstandard", "SkiaSharp", "Newtonsoft"];

    public static string? GetPackageId(string packageName) => PackageClassNameToAnalyticsIdDictionary.GetValueOrDefault(packageName);

    public static string? GetClassNameForAssemblyKey(string assemblyKey) => AssemblyKeyToClassNameDictionary.GetValueOrDefault(assemblyKey);

    /// <summary>Returns the name of each package, without the prefix "Quenza.", and the full name of its PackageInfo class.</summary>
    public static KeyValuePair<string, string>[] GetPackageNamesAndIds() => [.. AssemblyKeyToClassNameDictionary];

    /// <summary>Returns the analytics ID of the package at a given position in the list: "AA", "AB" and so on.</summary>
    private static string GetAnalyticsId(int index)
    {
        var firstLetter = (char)('A' + (index / AlphabetLength));
        var secondLetter = (char)('A' + (index % AlphabetLength));
        return $"{firstLetter}{secondLetter}";
    }
}
