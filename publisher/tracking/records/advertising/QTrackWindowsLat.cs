/*
 * Describes one counting event whose setters map the Windows consent state to general fields of
 * QTrackCount.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records whether Windows allows advertisers to track the player.</summary>
public class QTrackWindowsLat() : QTrackRecord<QTrackCount>(new("count.windows_lat", "1.0.0") { Counter = "count.windows_lat" })
{
    public enum EConsentSurface
    {
        InApp = 0,
        OutApp = 1,
    }

    // Takes the status as free text and stores it unchanged, whereas the surface below is limited
    // to the two values of its enum.
    public string? ConsentAuthStatus { set => Data.Kingdom = value; }

    public EConsentSurface ConsentSurface { set => Data.Phylum = GetEnumText((int)value, "in_app", "out_app"); }

    public string? AppInstallTs { set => Data.Class = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? ClientId { set => Data.ClientId = value; }
}
