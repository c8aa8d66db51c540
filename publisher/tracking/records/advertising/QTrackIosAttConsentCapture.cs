/*
 * Describes one counting event about the answer to the consent request. Its setters write the
 * status, the surface and the installation time to general fields of QTrackCount.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the player's choice when iOS asked for their consent to tracking.</summary>
public class QTrackIosAttConsentCapture() : QTrackRecord<QTrackCount>(
    new("count.ios_att_consent_capture", "1.0.0") { Counter = "count.ios_att_consent_capture" })
{
    // The numbers must stay equal to those in QTrackIosAttConsentUpdate, because
    // QTrackIosAppTrackingTransparencyEvent casts from that enum to this one.
    public enum EAttAuthStatus
    {
        NotDetermined = 0,
        Authorized = 1,
        Denied = 2,
        Restricted = 3,
    }

    public enum EAttSurface
    {
        InApp = 0,
        OutApp = 1,
    }

    public string? AppInstallTs { set => Data.Class = value; }

    public EAttAuthStatus AuthorizationStatus
    {
        // The texts must keep the order of the enum: Denied is 2 and selects the third.
        set => Data.Kingdom = GetEnumText(
            (int)value,
            "notDetermined", "authorized", "denied", "restricted");
    }

    public EAttSurface Surface { set => Data.Phylum = GetEnumText((int)value, "in_app", "out_app"); }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? IosClientId { set => Data.ClientId = value; }
}
