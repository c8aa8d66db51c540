namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the version of a package included in the game.</summary>
public class QTrackPackageVersion() : QTrackRecord<QTrackCount>(new("count.package_version", "1.0.1") { Counter = "count.package_version" })
{
    public enum ESdkType
    {
        Qdk = 0,
        Sdk3p = 1,
    }

    public string? PackageName { set => Data.Genus = value; }

    public string? PackageVersion { set => Data.Phylum = value; }

    public ESdkType SdkType { set => Data.Family = GetEnumText((int)value, "qdk", "sdk_3p"); }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public string? Language { set => Data.Class = value; }
}
