namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Base class of screens that explain tracking before the platform asks the player for permission. Sends analytics events about the
/// player's choices.
/// </summary>
public abstract class KRVNAbstractAppleTrackingOnboardingViewController : IKRVNAppleTrackingOnboardingViewController
{
    protected KRVNAbstractAppleTrackingOnboardingViewController(IKRVNAppleTrackingOnboardingLaunchReason launchReason)
    {
        LaunchReason = launchReason;
        OnComplete += HandleComplete;
    }

    public event EventHandler<KVRNAppleTrackingOnboardingCompleteEventArgs>? OnComplete;

    public IKRVNAppleTrackingOnboardingLaunchReason LaunchReason { get; }

    public void Show(IKRVNCoreComplianceService service)
    {
        SendShowEvent();
        _Show(service);
    }

    public abstract void Dispose(bool popupRequested, AppTrackingAuthorizationStatus status);

    /// <summary>Shows the screen that explains tracking to the player.</summary>
    protected abstract void _Show(IKRVNCoreComplianceService service);

    /// <summary>Raises <see cref="OnComplete"/> with the player's choice.</summary>
    protected void Complete(KRVNAppleTrackingOnboardingStatus status) =>
        OnComplete?.Invoke(this, new KVRNAppleTrackingOnboardingCompleteEventArgs(status));

    protected virtual void SendShowEvent() =>
        KRVNCoreComplianceAnalyticsHelper.TrackATTOnboardingPopupShowEvent(LaunchReason, GetCustomEventDataMap());

    protected virtual void SendAllowEvent() =>
        KRVNCoreComplianceAnalyticsHelper.TrackATTOnboardingPopupAllowEvent(LaunchReason, GetCustomEventDataMap());

    protected virtual void SendCloseEvent() =>
        KRVNCoreComplianceAnalyticsHelper.TrackATTOnboardingPopupCloseEvent(LaunchReason, GetCustomEventDataMap());

    /// <summary>Returns additional values for the analytics events.</summary>
    protected virtual Dictionary<string, object?>? GetCustomEventDataMap() => null;

    private void HandleComplete(object? sender, KVRNAppleTrackingOnboardingCompleteEventArgs args)
    {
        switch (args.Status)
        {
            case KRVNAppleTrackingOnboardingStatus.Ok:
                SendAllowEvent();
                break;
            case KRVNAppleTrackingOnboardingStatus.Cancel:
                SendCloseEvent();
                break;
        }
    }
}
