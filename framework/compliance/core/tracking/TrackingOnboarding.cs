using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Asks the player for permission to track them, first on the game's own screen and then through the platform.</summary>
/// <remarks>
/// Players who have denied permission can change this only in the device's settings. So the status may also change while the program is
/// paused.
/// </remarks>
internal sealed class TrackingOnboarding(
    IKRVNCoreComplianceService core, IKRVNAppleAppTrackingComplianceService tracking, IPersistencyService persistency)
{
    private readonly Logger _logger = Logger.Factory.Create<TrackingOnboarding>();
    private IKRVNAppleTrackingOnboardingViewController? _screen;
    private AppTrackingAuthorizationStatus _startupStatus;
    private AppTrackingAuthorizationStatus? _statusBeforePause;
    private bool _canOpenDeviceSettings;
    private bool _isInDeviceSettings;
    private bool _isSubscribedToPauses;

    public event Action<AppTrackingAuthorizationStatus>? OnConsentChanged;

    private AppTrackingAuthorizationStatus Status => tracking.TrackingAuthorizationStatus();

    public void SaveStartupStatus() => _startupStatus = Status;

    public void ShowAtStartup(IKRVNAppleTrackingOnboardingViewController? screen)
    {
        if (Status != AppTrackingAuthorizationStatus.NotDetermined)
        {
            Complete(Status);
        }
        else if (screen != null)
        {
            Show(screen, canOpenDeviceSettings: false);
        }
        else
        {
            RequestAuthorization();
        }
    }

    public void Request(IKRVNAppleTrackingOnboardingViewController screen)
    {
        if (Status == AppTrackingAuthorizationStatus.Authorized)
        {
            _logger.Debug("ATT already requested and allowed.");
            screen.Dispose(popupRequested: false, AppTrackingAuthorizationStatus.Authorized);
            return;
        }

        Show(screen, canOpenDeviceSettings: Status != AppTrackingAuthorizationStatus.NotDetermined);
    }

    private void Show(IKRVNAppleTrackingOnboardingViewController screen, bool canOpenDeviceSettings)
    {
        if (_screen != null)
        {
            throw new VXException(0, "There is already Apple Tracking Onboarding in progress. Wait for it to finish.");
        }

        _screen = screen;
        _canOpenDeviceSettings = canOpenDeviceSettings;
        try
        {
            screen.OnComplete += HandleScreenCompleted;
            screen.Show(core);
            if (!canOpenDeviceSettings)
            {
                // Only players who have already decided can be sent to the device settings. For all others, the next start must know that
                // they have seen this screen.
                persistency.SetBool(
                    KRVNCoreComplianceServiceConts.PersistencyAppleATTOnBoardingDisplayedOnAppStartBeforeFlag, true, flush: true);
            }
        }
        catch (Exception e)
        {
            screen.OnComplete -= HandleScreenCompleted;
            _screen = null;
            _logger.Error("Cannot show Apple Tracking Onboarding UI due to unexpected exception.", e);
        }
    }

    private void HandleScreenCompleted(object? sender, KVRNAppleTrackingOnboardingCompleteEventArgs args)
    {
        if (args.Status == KRVNAppleTrackingOnboardingStatus.Cancel)
        {
            _logger.Debug("Onboarding UI returned Cancel for requesting Tracking Authorization. Canceled.");
            CompleteWithoutRequest();
            return;
        }

        _logger.Debug("Onboarding UI returned Ok for requesting Tracking Authorization. Requesting authorization...");
        if (Status == AppTrackingAuthorizationStatus.NotDetermined)
        {
            RequestAuthorization();
        }
        else if (_canOpenDeviceSettings)
        {
            // The screen is closed when the player returns from the settings.
            SubscribeToPauses();
            _isInDeviceSettings = true;
            tracking.OpenTrackingPreferences();
        }
        else
        {
            _logger.Debug("Not allowed to show iOS Tracking Preferences and ATT already answered. Cannot continue.");
            CompleteWithoutRequest();
        }
    }

    private void CompleteWithoutRequest()
    {
        var status = Status;
        CloseScreen(popupRequested: false, status);
        Complete(status);
    }

    private void RequestAuthorization()
    {
        tracking.RequestTrackingAuthorization(HandleAuthorizationResponse);
        KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelPopupShowStepShownEvent(
            core.AppleAppTrackingTransparencyUserConsentStatus(), KRVNCoreComplianceAnalyticsHelper.ATTFunnelStepPopupShowSourceAppStart);
    }

    private void HandleAuthorizationResponse(AppTrackingAuthorizationStatus status)
    {
        CloseScreen(popupRequested: true, status);
        Complete(status);
        KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelStepPopupShowResultEvent(status, _startupStatus);
    }

    private void Complete(AppTrackingAuthorizationStatus status)
    {
        OnConsentChanged?.Invoke(status);
        SubscribeToPauses();
    }

    private void CloseScreen(bool popupRequested, AppTrackingAuthorizationStatus status)
    {
        if (_screen is not { } screen)
        {
            return;
        }

        _logger.Debug("Finalizing Apple Tracking Onboarding...");
        screen.OnComplete -= HandleScreenCompleted;
        _screen = null;
        try
        {
            screen.Dispose(popupRequested, status);
        }
        catch (Exception e)
        {
            _logger.Error("Apple Tracking Onboarding View Controller cannot be disposed and throwed an exception.", e);
        }
    }

    private void SubscribeToPauses()
    {
        if (!_isSubscribedToPauses)
        {
            _logger.Debug("Setting up Background Listener for ATT Status changes.");
            _isSubscribedToPauses = true;
            AppLifeCycleManager.OnPauseStateChanged += HandlePauseStateChanged;
        }
    }

    /// <summary>
    /// When the game resumes, closes the game's own screen if the player was sent to the device settings, and reports the permission if it
    /// has changed.
    /// </summary>
    private void HandlePauseStateChanged(object? sender, PauseStateChangeEventArgs args)
    {
        var status = Status;
        _logger.Debug("Application Pause State Changed: {0}", args.IsPaused);
        if (args.IsPaused)
        {
            _logger.Debug("Application goes to Paused state. Caching current Authorization value: {0}", status);
            _statusBeforePause = status;
            return;
        }

        var statusBeforePause = _statusBeforePause;
        _statusBeforePause = null;
        if (_screen != null)
        {
            if (!_isInDeviceSettings)
            {
                _logger.Debug("Onboarding UI is active. We don't do anything...");
                return;
            }

            _logger.Debug("Onboarding UI is active and redirected to Privacy Settings. Finalizing the result.");
            _isInDeviceSettings = false;
            CloseScreen(popupRequested: false, status);
        }

        if (statusBeforePause != null && statusBeforePause != status)
        {
            _logger.Debug(
                "Application goes to Resume state. Current Authorization value: {0}, Cached value: {1}", status, statusBeforePause);
            OnConsentChanged?.Invoke(status);
        }
        else
        {
            _logger.Debug("Application goes to Resume state. In and Out Authorization values are the same.");
        }
    }
}
