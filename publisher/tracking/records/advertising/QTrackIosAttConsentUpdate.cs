/*
 * Describes one counting event about a later change of consent. It fills the same fields as
 * QTrackIosAttConsentCapture, and only the event's name and counter tell the two apart.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the player changed their consent to tracking on iOS.</summary>
public class QTrackIosAttConsentUpdate() : QTrackRecord<QTrackCount>(
    new("count.ios_att_consent_update", "1.0.0") { Counter = "count.ios_att_consent_update" })
{
    // QTrackIosAppTrackingTransparencyEvent casts these values to the enum of the capture record,
    // so a member added or renumbered here must change there too.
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
        set => Data.Kingdom = GetEnumText(
            (int)value,
            "notDetermined", "authorized", "denied", "restricted");
    }

    // InApp is 0 and selects "in_app"; OutApp is 1 and selects "out_app".
    public EAttSurface Surface { set => Data.Phylum = GetEnumText((int)value, "in_app", "out_app"); }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? IosClientId { set => Data.ClientId = value; }
}
