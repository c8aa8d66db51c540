/*
 * Describes one counting event whose setters map the chosen action and the IDs to general fields
 * of QTrackCount.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records whether the attribution partner's SDK was initialised or bypassed.</summary>
public class QTrackAppsflyerInitialization() : QTrackRecord<QTrackCount>(
    new("count.appsflyer_initialization", "1.0.0") { Counter = "appsflyer_initialization" })
{
    public enum EAction
    {
        Initialize = 0,
        Bypass = 1,
    }

    // The texts follow the order of EAction: Bypass is 1 and selects the second one.
    public EAction Action { set => Data.Kingdom = GetEnumText((int)value, "initialize", "bypass"); }

    public long? ClientId { set => Data.ClientId = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}
