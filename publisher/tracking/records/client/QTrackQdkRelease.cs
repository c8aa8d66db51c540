namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the SDK release included in the game.</summary>
public class QTrackQdkRelease() : QTrackRecord<QTrackCount>(new("count.qdk_release", "1.0.0") { Counter = "qdk_release" })
{
    public enum EPackageLanguage
    {
        CSharp = 0,
        CPlusPlus = 1,
    }

    public EPackageLanguage PackageLanguage { set => Data.Kingdom = GetEnumText((int)value, "c_sharp", "c_plus_plus"); }

    public string? PackageVersion { set => Data.Phylum = value; }

    public string? IndividualPackageDetails { set => Data.Genus = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}
