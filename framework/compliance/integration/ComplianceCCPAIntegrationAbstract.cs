namespace Vrelworks.Framework.Services.Compliance;

public interface IComplianceConsentIntegration : IComplianceIntegration<ConsentStatus>;

public interface IComplianceCCPAIntegration : IComplianceConsentIntegration
{
    /// <summary>What is told of players to whom the law does not apply.</summary>
    string IABUSPrivacyNotApplicableString { get; }

    /// <summary>The player's choice in the form that advertisers in the United States share.</summary>
    string GetIABUSPrivacyString();
}

/// <summary>Follows the Californians' right to forbid that their data are sold.</summary>
public abstract class ComplianceCCPAIntegrationAbstract : ComplianceConsentIntegrationAbstract<ICCPAAdapter>, IComplianceCCPAIntegration
{
    public virtual string IABUSPrivacyNotApplicableString => "1---";

    public virtual string GetIABUSPrivacyString() => IsAccepted is { } optIn ? GetIABUSPrivacyString(optIn) : IABUSPrivacyNotApplicableString;

    protected virtual string GetIABUSPrivacyString(bool optIn) => optIn ? "1YNN" : "1YYN";

    /// <summary>Here wrappers hand the text to their SDK.</summary>
    protected virtual void OnIABUSPrivacyStringAvailable(string value)
    {
    }

    protected override void OnPostApply(bool value) => OnIABUSPrivacyStringAvailable(GetIABUSPrivacyString(value));

    protected override void OnRestore() => OnIABUSPrivacyStringAvailable(IABUSPrivacyNotApplicableString);
}
