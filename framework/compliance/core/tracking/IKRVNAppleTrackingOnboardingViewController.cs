namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The game's own screen, shown before the platform asks whether the player may be tracked.</summary>
public interface IKRVNAppleTrackingOnboardingViewController
{
    /// <summary>Raised when the player is done with the screen.</summary>
    event EventHandler<KVRNAppleTrackingOnboardingCompleteEventArgs>? OnComplete;

    void Show(IKRVNCoreComplianceService service);

    /// <summary>Ends the screen.</summary>
    /// <param name="popupRequested">Whether the platform has asked the player.</param>
    void Dispose(bool popupRequested, AppTrackingAuthorizationStatus status);
}

public enum KRVNAppleTrackingOnboardingStatus
{
    Ok = 0,
    Cancel = 1,
}

public class KVRNAppleTrackingOnboardingCompleteEventArgs(KRVNAppleTrackingOnboardingStatus status) : EventArgs
{
    public KRVNAppleTrackingOnboardingStatus Status => status;
}

/// <summary>Why the screen is shown.</summary>
public interface IKRVNAppleTrackingOnboardingLaunchReason
{
    string ToAnalyticsEventType();
}
