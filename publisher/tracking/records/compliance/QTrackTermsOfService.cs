namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the player viewed or accepted the terms of service.</summary>
public class QTrackTermsOfService() : QTrackRecord<QTrackCount>(new("count.terms_of_service", "1.0.0") { Counter = "TOS" })
{
    public enum EAction
    {
        View = 0,
        Accept = 1,
    }

    public EAction Action { set => Data.Kingdom = GetEnumText((int)value, "view", "accept"); }

    public long? PlayerId { set => Data.PlayerId = value; }
}
