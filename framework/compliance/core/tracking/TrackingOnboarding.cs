using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Asks the player for permission to track them, first on the game's own screen and then through the platform.</summary>
/// <remarks>
/// Players who have denied permission can change this only in the device's settings. So the status may also change while the program is paused.
/// </remarks>
internal sealed class TrackingOnboarding(
    IKRVNCoreComplianceService core, IKRVNAppleAppTrackingComplianceService tracking, IPersistencyService persistency)
{
    private readonly Logger _logger = Logger.Factory.Create<TrackingOnboarding>();
    private IKRVNAppleTrackingOnboardingViewController? _screen;
    private AppTrackingAuthorizationStatus _statusAtStart;
    private AppTrackingAuthorizationStatus? _statusAtPause;
    private bool _mayOpenSettings;
    private bool _isInSettings;
    private bool _isWatchingPauses;

    public event Action<AppTrackingAuthorizationStatus>? OnConsentChanged;

    private AppTrackingAuthorizationStatus Status => tracking.TrackingAuthorizationStatus();

    public void RememberStatusAtStart() => _statusAtStart = Status;

    public void ShowAtStart(IKRVNAppleTrackingOnboardingViewController? screen)
    {
        if (Status != AppTrackingAuthorizationStatus.NotDetermined)
        {
            Complete(Status);
        }
        else if (screen != null)
        {
            Show(screen, mayOpenSettings: false);
        }
        else
        {
            AskPlatform();
        }
    }

    public void Request(IKRVNAppleTrackingOnboardingViewController screen)
    {
        if (Status == AppTrackingAuthorizationStatus.Authorized)
        {
            _logger.Debug("ATT already requested and allowed.");
            screen.Dispose(false, AppTrackingAuthorizationStatus.Authorized);
            return;
        }

        Show(screen, mayOpenSettings: Status != AppTrackingAuthorizationStatus.NotDetermined);
    }

    private void Show(IKRVNAppleTrackingOnboardingViewController screen, bool mayOpenSettings)
    {
        if (_screen != null)
        {
            throw new VXException(0, "There is already Apple Tracking Onboarding in progress. Wait for it to finish.");
        }

        (_screen, _mayOpenSettings) = (screen, mayOpenSettings);
        try
        {
            screen.OnComplete += HandleScreen;
            screen.Show(core);
            if (!mayOpenSettings)
            {
                persistency.SetBool(KRVNCoreComplianceServiceConts.PersistencyAppleATTOnBoardingDisplayedOnAppStartBeforeFlag, true, flush: true);
            }
        }
        catch (Exception e)
        {
            screen.OnComplete -= HandleScreen;
            _screen = null;
            _logger.Error("Cannot show Apple Tracking Onboarding UI due to unexpected exception.", e);
        }
    }

    private void HandleScreen(object? sender, KVRNAppleTrackingOnboardingCompleteEventArgs args)
    {
        if (args.Status == KRVNAppleTrackingOnboardingStatus.Cancel)
        {
            _logger.Debug("Onboarding UI returned Cancel for requesting Tracking Authorization. Canceled.");
            EndWithoutQuestion();
            return;
        }

        _logger.Debug("Onboarding UI returned Ok for requesting Tracking Authorization. Requesting authorization...");
        if (Status == AppTrackingAuthorizationStatus.NotDetermined)
        {
            AskPlatform();
        }
        else if (_mayOpenSettings)
        {
            // The screen is closed when the player returns from the settings.
            WatchPauses();
            _isInSettings = true;
            tracking.OpenTrackingPreferences();
        }
        else
        {
            _logger.Debug("Not allowed to show iOS Tracking Preferences and ATT already answered. Cannot continue.");
            EndWithoutQuestion();
        }
    }

    private void EndWithoutQuestion()
    {
        var status = Status;
        Finalize(popupRequested: false, status);
        Complete(status);
    }

    private void AskPlatform()
    {
        tracking.RequestTrackingAuthorization(HandleAnswer);
        KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelPopupShowStepShownEvent(
            core.AppleAppTrackingTransparencyUserConsentStatus(), KRVNCoreComplianceAnalyticsHelper.ATTFunnelStepPopupShowSourceAppStart);
    }

    private void HandleAnswer(AppTrackingAuthorizationStatus status)
    {
        Finalize(popupRequested: true, status);
        Complete(status);
        KRVNCoreComplianceAnalyticsHelper.TrackATTFunnelStepPopupShowResultEvent(status, _statusAtStart);
    }

    private void Complete(AppTrackingAuthorizationStatus status)
    {
        OnConsentChanged?.Invoke(status);
        WatchPauses();
    }

    private void Finalize(bool popupRequested, AppTrackingAuthorizationStatus status)
    {
        if (_screen is not { } screen)
        {
            return;
        }

        _logger.Debug("Finalizing Apple Tracking Onboarding...");
        screen.OnComplete -= HandleScreen;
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

    private void WatchPauses()
    {
        if (!_isWatchingPauses)
        {
            _logger.Debug("Setting up Background Listener for ATT Status changes.");
            _isWatchingPauses = true;
            AppLifeCycleManager.OnPauseStateChanged += HandlePause;
        }
    }

    private void HandlePause(object? sender, PauseStateChangeEventArgs args)
    {
        var status = Status;
        _logger.Debug("Application Pause State Changed: {0}", args.IsPaused);
        if (args.IsPaused)
        {
            _logger.Debug("Application goes to Paused state. Caching current Authorization value: {0}", status);
            _statusAtPause = status;
            return;
        }

        var before = _statusAtPause;
        _statusAtPause = null;
        if (_screen != null)
        {
            if (!_isInSettings)
            {
                _logger.Debug("Onboarding UI is active. We don't do anything...");
                return;
            }

            _logger.Debug("Onboarding UI is active and redirected to Privacy Settings. Finalizing the result.");
            _isInSettings = false;
            Finalize(popupRequested: false, status);
        }

        if (before != null && before != status)
        {
            _logger.Debug("Application goes to Resume state. Current Authorization value: {0}, Cached value: {1}", status, before);
            OnConsentChanged?.Invoke(status);
        }
        else
        {
            _logger.Debug("Application goes to Resume state. In and Out Authorization values are the same.");
        }
    }
}
