namespace Quenza.Core;

/// <summary>The version of a package, and the short ID that analytics uses for the package.</summary>
public sealed class PackageVersionIdentifier(Version version, string id)
{
    public Version Version { get; set; } = version;

    public string Id { get; set; } = id;
}

/// <summary>The SDK release used by a program, and the packages included in the program.</summary>
public sealed class ReleaseInfo(Version? qdkVersion = null)
{
    private readonly List<PackageVersionIdentifier> _packages = [];

    public Version QdkVersion { get; set; } = qdkVersion ?? QdkReleaseInfo.CurrentQdkVersion;

    public IReadOnlyList<PackageVersionIdentifier> Packages => _packages;

    public string VersionStatString => $"{QdkVersion.Major}-{QdkVersion.Minor}-{QdkVersion.Build}";

    /// <summary>A string with the analytics ID and version of each package, sorted by ID.</summary>
    public string PackageStatString
    {
        get
        {
            _packages.Sort(static (one, other) => string.CompareOrdinal(one.Id, other.Id));
            return string.Join(';', _packages.Select(static package => $"{package.Id}-{package.Version}"));
        }
    }

    public void AddPackage(PackageVersionIdentifier package) => _packages.Add(package);
}
