namespace Vrelworks.Framework.Services.Compliance;

public interface IComplianceConsentIntegration : IComplianceIntegration<ConsentStatus>;

public interface IComplianceCCPAIntegration : IComplianceConsentIntegration
{
    /// <summary>The US Privacy String for players to whom the CCPA does not apply.</summary>
    string IABUSPrivacyNotApplicableString { get; }

    /// <summary>
    /// Returns the US Privacy String, which tells advertisers whether the player has opted out of the sale of their data.
    /// </summary>
    string GetIABUSPrivacyString();
}

/// <summary>
/// Base class of SDK integrations that depend on whether a player in California has opted out of the sale of their data (CCPA).
/// </summary>
public abstract class ComplianceCCPAIntegrationAbstract : ComplianceConsentIntegrationAbstract<ICCPAAdapter>, IComplianceCCPAIntegration
{
    public virtual string IABUSPrivacyNotApplicableString => "1---";

    public virtual string GetIABUSPrivacyString() =>
        IsAccepted == null ? IABUSPrivacyNotApplicableString : GetIABUSPrivacyString(IsAccepted.Value);

    protected virtual string GetIABUSPrivacyString(bool optIn) => optIn ? "1YNN" : "1YYN";

    /// <summary>
    /// Called with the US Privacy String, which states whether the player has opted out of the sale of their data. Derived classes override
    /// this method to pass the string to their SDK.
    /// </summary>
    protected virtual void OnIABUSPrivacyStringAvailable(string value)
    {
    }

    protected override void OnPostApply(bool value) => OnIABUSPrivacyStringAvailable(GetIABUSPrivacyString(value));

    protected override void OnRestore() => OnIABUSPrivacyStringAvailable(IABUSPrivacyNotApplicableString);
}
