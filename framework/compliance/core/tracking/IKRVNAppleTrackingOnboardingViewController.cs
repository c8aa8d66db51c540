namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The game's own screen about tracking, shown before the platform asks the player for permission.</summary>
public interface IKRVNAppleTrackingOnboardingViewController
{
    /// <summary>Raised when the player has made a choice on the game's own screen about tracking.</summary>
    event EventHandler<KVRNAppleTrackingOnboardingCompleteEventArgs>? OnComplete;

    void Show(IKRVNCoreComplianceService service);

    /// <summary>Closes the game's own screen about tracking.</summary>
    /// <param name="popupRequested">Whether the platform has asked the player for permission.</param>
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

/// <summary>The reason why the game's own screen about tracking is shown.</summary>
public interface IKRVNAppleTrackingOnboardingLaunchReason
{
    string ToAnalyticsEventType();
}
