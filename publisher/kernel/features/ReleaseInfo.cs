namespace Quenza.Core;

/// <summary>A package, by its analytics id, and its version.</summary>
public sealed class PackageVersionIdentifier(Version version, string id)
{
    public Version Version { get; set; } = version;

    public string Id { get; set; } = id;
}

/// <summary>Which release of the SDK a program holds, and which packages.</summary>
public sealed class ReleaseInfo(Version? qdkVersion = null)
{
    private readonly List<PackageVersionIdentifier> _packages = [];

    public Version QdkVersion { get; set; } = qdkVersion ?? QdkReleaseInfo.CurrentQdkVersion;

    public IReadOnlyList<PackageVersionIdentifier> Packages => _packages;

    public string VersionStatString => $"{QdkVersion.Major}-{QdkVersion.Minor}-{QdkVersion.Build}";

    /// <summary>All packages, ordered by id.</summary>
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
