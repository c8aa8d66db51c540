namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records that the player entered their age.</summary>
public class QTrackComplianceAgeGateSubmit() : QTrackRecord<QTrackCount>(
    new("count.compliance_age_gate_submit", "1.0.0") { Counter = "compliance_age_gate_submit", Kingdom = "submit" })
{
    public enum EGateType
    {
        Hard = 0,
        Soft = 1,
    }

    public enum EInputType
    {
        Age = 0,
        Birthdate = 1,
        Range = 2,
        Binary = 3,
    }

    public enum EComplianceSuccess
    {
        ComplianceSuccess_1 = 0,
        ComplianceSuccess_0 = 1,
    }

    public EGateType GateType { set => Data.Phylum = GetEnumText((int)value, "hard", "soft"); }

    public EInputType InputType { set => Data.Class = GetEnumText((int)value, "age", "birthdate", "range", "binary"); }

    public string? PallixVariant { set => Data.Family = value; }

    public EComplianceSuccess ComplianceSuccess { set => Data.Value = value == EComplianceSuccess.ComplianceSuccess_0 ? 0 : 1; }

    public long? AppLoadId { set => Data.AppLoadId = value; }

    public long? ClientId { set => Data.ClientId = value; }

    public long? PlayerId { set => Data.PlayerId = value; }
}
