/*
 * Describes one counting event about an iOS conversion value. The setters give readable names to
 * the general fields of QTrackCount, so two properties here must not share a field, or the later
 * assignment would overwrite the earlier one.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the conversion value that iOS reports to an advertising network.</summary>
public class QTrackIosAppAdCv() : QTrackRecord<QTrackCount>(new("count.ios_app_ad_cv", "1.0.1") { Counter = "count.ios_app_ad_cv" })
{
    public enum EIosCoarseValue
    {
        None = 0,
        Low = 1,
        Medium = 2,
        High = 3,
    }

    public string? AppInstallTs { set => Data.Class = value; }

    public long? IosFineValue { set => Data.Value = value; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public long? ClientDeviceTs { set => Data.ClientDeviceTs = value; }

    public long? ClientId { set => Data.ClientId = value; }

    // The texts follow the order of EIosCoarseValue, so Medium, which is 2, becomes "medium". None
    // is sent as the text "none", which differs from leaving the property unset, when the field is
    // absent.
    public EIosCoarseValue IosCoarseValue { set => Data.Kingdom = GetEnumText((int)value, "none", "low", "medium", "high"); }

    public string? LockWindow { set => Data.Phylum = value; }

    public long? PlayerId { set => Data.PlayerId = value; }

    public string? PostbackMetadata { set => Data.Genus = value; }

    public string? PostbackWindow { set => Data.Attribute = value; }
}
