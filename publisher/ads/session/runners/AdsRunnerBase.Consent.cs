namespace Quenza.Ads;

/// <content>Passes the player's consent to the plug-in, which accepts it only after it has started.</content>
public abstract partial class AdsRunnerBase
{
    /// <summary>The action that applies the latest decision once the plug-in has started, or null if no decision is pending.</summary>
    private static Action? ApplyConsentAction { get; set; }

    public static void ResetConsent() => ApplyWhenStarted(NativeInterface.ResetConsent);

    /// <summary>Makes the ad plug-in determine and apply the player's consent itself.</summary>
    public static void ApplyConsent() => ApplyWhenStarted(NativeInterface.ApplyConsent);

    /// <param name="consentStatusJson">Whether each ad network may use the player's data, by network name.</param>
    public static void ApplyConsent(string consentStatusJson, bool isSubjectToGdpr) =>
        ApplyWhenStarted(() => NativeInterface.ApplyConsent(consentStatusJson, isSubjectToGdpr));

    /// <summary>Applies the latest consent decision that was made before the plug-in started, if there is one.</summary>
    protected static void ApplyPendingConsent()
    {
        var applyConsent = ApplyConsentAction;
        ApplyConsentAction = null;
        applyConsent?.Invoke();
    }

    /// <summary>
    /// Applies a decision now, or as soon as the plug-in has started. Earlier decisions that have not been applied yet are discarded.
    /// </summary>
    private static void ApplyWhenStarted(Action applyConsent)
    {
        if (NativeInterface.StartedAdsRunner)
        {
            ApplyConsentAction = null;
            applyConsent();
        }
        else
        {
            ApplyConsentAction = applyConsent;
        }
    }
}
