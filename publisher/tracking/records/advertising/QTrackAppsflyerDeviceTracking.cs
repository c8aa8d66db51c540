/*
 * Describes one event that links the device to its ID at the attribution partner. The constructor
 * fixes the event's name, version and attribute, and each setter writes a named value into a
 * general field of QTrackAssociate.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the ID that the attribution partner has assigned to the device.</summary>
public class QTrackAppsflyerDeviceTracking() : QTrackRecord<QTrackAssociate>(
    new("associate.appsflyer_device_tracking", "1.0.2") { Attribute = "appsflyer_device_tracking" })
{
    // The numbers are positions in the list of texts in DeviceIdType, so both must change
    // together. Gpsadid, for example, is 2 and selects the third text.
    public enum EDeviceIdType
    {
        Idfv = 0,
        Idfa = 1,
        Gpsadid = 2,
        Aid = 3,
        Duid = 4,
    }

    public string? OsVersion { set => Data.Kingdom = value; }

    public string? Platform { set => Data.Phylum = value; }

    public string? DeviceModel { set => Data.Class = value; }

    public EDeviceIdType DeviceIdType { set => Data.Family = GetEnumText((int)value, "idfv", "idfa", "gpsadid", "aid", "duid"); }

    public string? AppVersion { set => Data.Genus = value; }

    public string? DeviceId { set => Data.Value1 = value; }

    // An empty ID removes the field, whereas DeviceId keeps an empty string.
    public string? Afid { set => Data.Value4 = value; }

    public string? SnId { set => Data.OverrideSnid = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? ClientId { set => Data.ClientId = value; }
}
