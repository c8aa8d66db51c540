using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Brings decisions to the plug-in.</summary>
public class ConsentManagementApplier
{
    public void ResetConsent() => AdsRunnerBase.ResetConsent();

    /// <inheritdoc cref="AdsRunnerBase.ApplyConsent(string, bool)"/>
    public void ApplyConsent(string consentStatusJson, bool isSubjectToGdpr) => AdsRunnerBase.ApplyConsent(consentStatusJson, isSubjectToGdpr);

    /// <param name="consentStatuses">Networks with whether each may have the player's data.</param>
    public void ApplyConsent(Dictionary<string, bool> consentStatuses, bool isSubjectToGdpr) =>
        ApplyConsent(Json.Serialize(consentStatuses), isSubjectToGdpr);

    public void SetShouldCollectConsent(bool shouldCollectConsent) => NativeInterface.SetShouldCollectConsent(shouldCollectConsent);

    public void SetConsentManagementConfigAttributes(Implementation vendor, bool cmpEnabled, bool cmpShouldReprompt) =>
        NativeInterface.SetConsentManagementConfigAttributes($"{vendor}", cmpEnabled, cmpShouldReprompt);
}
