namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the date range that contains the player's date of birth.</summary>
public class QTrackComplianceAgeGateProfile() : QTrackRecord<QTrackCount>(
    new("count.compliance_age_gate_profile", "1.0.0") { Counter = "compliance_age_gate_profile" })
{
    public enum EComplianceSuccess
    {
        ComplianceSuccess_1 = 0,
        ComplianceSuccess_0 = 1,
    }

    public string? MinDob { set => Data.Phylum = value; }

    public string? MaxDob { set => Data.Class = value; }

    public EComplianceSuccess ComplianceSuccess { set => Data.Value = value == EComplianceSuccess.ComplianceSuccess_0 ? 0 : 1; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public long? ClientId { set => Data.ClientId = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}
