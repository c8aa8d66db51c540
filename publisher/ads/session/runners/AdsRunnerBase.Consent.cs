namespace Quenza.Ads;

/// <content>Brings the player's consents to the plug-in, which takes them only once it has started.</content>
public abstract partial class AdsRunnerBase
{
    /// <summary>The latest decision that still waits for the plug-in's start.</summary>
    private static Action? ApplyConsentAction { get; set; }

    public static void ResetConsent() => WhenStarted(NativeInterface.ResetConsent);

    /// <summary>Lets the plug-in ask for consent in its own way.</summary>
    public static void ApplyConsent() => WhenStarted(NativeInterface.ApplyConsent);

    /// <param name="consentStatusJson">Networks with whether each may have the player's data.</param>
    public static void ApplyConsent(string consentStatusJson, bool isSubjectToGdpr) =>
        WhenStarted(() => NativeInterface.ApplyConsent(consentStatusJson, isSubjectToGdpr));

    /// <summary>Hands over what was decided before the plug-in had started.</summary>
    protected static void ApplyHeldConsent()
    {
        var held = ApplyConsentAction;
        ApplyConsentAction = null;
        held?.Invoke();
    }

    /// <summary>Only the latest decision counts, so a direct one drops an older one that waits.</summary>
    private static void WhenStarted(Action apply)
    {
        var hasStarted = NativeInterface.StartedAdsRunner;
        ApplyConsentAction = hasStarted ? null : apply;
        if (hasStarted)
        {
            apply();
        }
    }
}
