using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Passes consent decisions to the ad plug-in.</summary>
public class ConsentManagementApplier
{
    public void ResetConsent() => AdsRunnerBase.ResetConsent();

    /// <inheritdoc cref="AdsRunnerBase.ApplyConsent(string, bool)"/>
    public void ApplyConsent(string consentStatusJson, bool isSubjectToGdpr) =>
        AdsRunnerBase.ApplyConsent(consentStatusJson, isSubjectToGdpr);

    /// <param name="consentStatuses">Whether each ad network may use the player's data, by network name.</param>
    public void ApplyConsent(Dictionary<string, bool> consentStatuses, bool isSubjectToGdpr) =>
        ApplyConsent(Json.Serialize(consentStatuses), isSubjectToGdpr);

    public void SetShouldCollectConsent(bool shouldCollectConsent) => NativeInterface.SetShouldCollectConsent(shouldCollectConsent);

    public void SetConsentManagementConfigAttributes(Implementation vendor, bool cmpEnabled, bool cmpShouldReprompt) =>
        NativeInterface.SetConsentManagementConfigAttributes($"{vendor}", cmpEnabled, cmpShouldReprompt);
}
