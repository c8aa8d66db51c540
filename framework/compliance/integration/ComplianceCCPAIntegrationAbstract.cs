namespace Vrelworks.Framework.Services.Compliance;

public interface IComplianceConsentIntegration : IComplianceIntegration<ConsentStatus>;

public interface IComplianceCCPAIntegration : IComplianceConsentIntegration
{
    /// <summary>The privacy string for players to whom the CCPA does not apply.</summary>
    string IABUSPrivacyNotApplicableString { get; }

    /// <summary>
    /// Returns whether the player has opted out of the sale of their data, in the standard format for advertisers in the United States.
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
    /// Called with the player's choice about the sale of their data, in the standard format for advertisers in the United States. Derived
    /// classes override this method to pass the choice to their SDK.
    /// </summary>
    protected virtual void OnIABUSPrivacyStringAvailable(string value)
    {
    }

    protected override void OnPostApply(bool value) => OnIABUSPrivacyStringAvailable(GetIABUSPrivacyString(value));

    protected override void OnRestore() => OnIABUSPrivacyStringAvailable(IABUSPrivacyNotApplicableString);
}
