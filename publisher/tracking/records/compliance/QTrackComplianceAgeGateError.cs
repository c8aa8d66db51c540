namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the age check failed.</summary>
public class QTrackComplianceAgeGateError() : QTrackRecord<QTrackCount>(
    new("count.compliance_age_gate_error", "1.0.0") { Counter = "compliance_age_gate_error" })
{
    public string? Action { set => Data.Kingdom = value; }

    public long? ClientId { set => Data.ClientId = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}
