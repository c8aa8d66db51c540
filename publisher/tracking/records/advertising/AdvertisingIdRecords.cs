namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the advertising ID of an Android device.</summary>
public class QTrackGoogleAid() : QTrackRecord<QTrackCount>(new("count.google_aid", "1.0.0") { Counter = "google_aid" })
{
    public long? AppLoadId { set => Data.AppLoadId = value; }

    public string? GoogleAid { set => Data.Kingdom = value; }
}

/// <summary>Records the advertising ID of an iOS device.</summary>
public class QTrackIdfa() : QTrackRecord<QTrackCount>(new("count.idfa", "1.0.0") { Counter = "idfa" })
{
    public string? Idfa { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the iOS vendor ID, which is the same for all games by one developer on a device.</summary>
public class QTrackIdfv() : QTrackRecord<QTrackCount>(new("count.idfv", "1.0.0") { Counter = "idfv" })
{
    public string? Idfv { set => Data.Kingdom = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records the advertising ID of a Windows device, and the source of the installation.</summary>
public class QTrackWindowsAid() : QTrackRecord<QTrackCount>(new("count.windows_aid", "1.0.1") { Counter = "windows_aid" })
{
    public string? WindowsAid { set => Data.Kingdom = value; }

    public string? WindowsReferrer { set => Data.Phylum = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }
}

/// <summary>Records that the game registered with iOS for ad attribution.</summary>
public class QTrackIosAdnetworkAttributionRegistration() : QTrackRecord<QTrackCount>(
    new("count.ios_adnetwork_attribution_registration", "1.0.0") { Counter = "count.ios_adnetwork_attribution_registration" })
{
    public string? AppInstallTs { set => Data.Class = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? IosAdAttributionInstallCallCount { set => Data.Value = value; }

    public long? IosClientId { set => Data.ClientId = value; }
}
