namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The base of screens about tracking; it counts what players do with them.</summary>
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

    /// <summary>Presents the screen.</summary>
    protected abstract void _Show(IKRVNCoreComplianceService service);

    /// <summary>Tells what the player has chosen.</summary>
    protected void Complete(KRVNAppleTrackingOnboardingStatus status) =>
        OnComplete?.Invoke(this, new KVRNAppleTrackingOnboardingCompleteEventArgs(status));

    protected virtual void SendShowEvent() =>
        KRVNCoreComplianceAnalyticsHelper.TrackATTOnboardingPopupShowEvent(LaunchReason, GetCustomEventDataMap());

    protected virtual void SendAllowEvent() =>
        KRVNCoreComplianceAnalyticsHelper.TrackATTOnboardingPopupAllowEvent(LaunchReason, GetCustomEventDataMap());

    protected virtual void SendCloseEvent() =>
        KRVNCoreComplianceAnalyticsHelper.TrackATTOnboardingPopupCloseEvent(LaunchReason, GetCustomEventDataMap());

    /// <summary>What else the events shall carry.</summary>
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
