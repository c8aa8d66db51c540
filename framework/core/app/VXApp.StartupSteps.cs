using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Services.Compliance;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Core.App;

/// <content>The conditions and timeouts between the service tiers, and the retry after a failed startup.</content>
public static partial class VXApp
{
    /// <summary>How long startup waits for a service to report that it is ready, in real seconds.</summary>
    private const float ServiceSignalTimeout = 15;
    private const string IncompleteSettingsMessage = "The game's settings are incomplete.";
    private const string DialogFailedMessage = "A question that you must answer could not be shown.";

    private static bool _flagTier1ServiceLoadCompleted;
    private static bool _coreComplianceServiceLoadCompleted;
    private static bool _flagVXAppCoreInitCompletedEventReceived;
    private static bool _flagComplianceServiceCompletedEventReceived;
    private static bool _flagAppleATTComplianceCompletedEventReceived;
    private static Action? _retryFailedStep;
    private static Nexo.Coroutine? _complianceTimeoutCoroutine;

    /// <summary>Resumes a failed startup at the step that failed, or at an earlier step that may have caused the failure.</summary>
    public static void Retry()
    {
        // A file that was missing may have been added since the failure.
        Resources.Refresh();
        var retryFailedStep = _retryFailedStep;
        _retryFailedStep = null;
        retryFailedStep?.Invoke();
    }

    /// <summary>
    /// Runs a startup step. If the step fails, raises <see cref="OnInitFailed"/> and lets <see cref="Retry"/> run it again.
    /// </summary>
    /// <param name="errorMessage">The message for the player if the step fails.</param>
    /// <param name="step">The code to run.</param>
    /// <param name="retryStep">
    /// The code that <see cref="Retry"/> runs instead of the step, if an earlier step may have caused the failure.
    /// </param>
    public static void RunStartupStep(string errorMessage, Action step, Action? retryStep = null)
    {
        try
        {
            step();
        }
        catch (Exception exception)
        {
            Logger.Fatal(errorMessage, exception);
            ReportFailure(errorMessage, () => RunStartupStep(errorMessage, retryStep ?? step));
        }
    }

    private static void OnCoreComplianceInitialized()
    {
        if (_coreComplianceServiceLoadCompleted)
        {
            return;
        }

        _coreComplianceServiceLoadCompleted = true;
        Logger.Info("=== KRVNCoreComplianceService.OnInitialized received... call ContinueWithTier2");
        CheckAndContinueLoadingTier2Services();
    }

    private static void CheckAndContinueLoadingTier2Services()
    {
        Logger.Info("=== CheckAndContinueLoadingTier2Services: " +
            $"[_flagTier1ServiceLoadCompleted:{_flagTier1ServiceLoadCompleted}][_coreComplianceServiceLoadCompleted:{_coreComplianceServiceLoadCompleted}]");
        if (_flagTier1ServiceLoadCompleted && _coreComplianceServiceLoadCompleted)
        {
            RunStartupStep("Some of the game's services could not be started.", LoadTiers2And3, RestartInitialization);
        }
    }

    private static void LoadTiers2And3()
    {
        LoadCoreTier2Services();
        _flagVXAppCoreInitCompletedEventReceived = true;
        StartComplianceTimeout();
        CheckAndContinueInitIfFlagAreOk();
    }

    /// <summary>Runs the whole startup again. Services that are already running are kept.</summary>
    private static void RestartInitialization() => Init(_appConfig!);

    private static void OnComplianceServiceAllResolved(object? sender, EventArgs e)
    {
        _flagComplianceServiceCompletedEventReceived = true;
        Logger.Info("Game running on a non-iOS Device. Do not check if Apple AppTracking supported on current device, continue execution.");
        _flagAppleATTComplianceCompletedEventReceived = true;
        CheckAndContinueInitIfFlagAreOk();
    }

    private static void OnAppleAppTrackingTransparencyConsentChangedCallback(object? sender, AppTrackingAuthorizationStatus status)
    {
        _krvnCoreComplianceService!.OnAppleAppTrackingTransparencyConsentChanged -= OnAppleAppTrackingTransparencyConsentChangedCallback;
        Logger.Info("=== VXApp received AppTrackingAuthorizationStatus change signal -- {0}", status);
        _flagAppleATTComplianceCompletedEventReceived = true;
        CheckAndContinueInitIfFlagAreOk();
    }

    /// <summary>Starts the last services if the earlier services are loaded and the player's consents have been determined.</summary>
    private static void CheckAndContinueInitIfFlagAreOk()
    {
        if (Initialized
            || !_flagComplianceServiceCompletedEventReceived
            || !_flagVXAppCoreInitCompletedEventReceived
            || !_flagAppleATTComplianceCompletedEventReceived)
        {
            return;
        }

        Logger.Info("Completed starting Tier 3 core services...");
        RunStartupStep("The game's last services could not be started.", ContinueAfterLoadingTier3CoreServicesCompleted);
    }

    /// <summary>Starts the last services and completes the initialization.</summary>
    private static void ContinueAfterLoadingTier3CoreServicesCompleted()
    {
        Logger.Debug("Compliance Service boot complete event received... Continuing to initialize...");
        LoadCoreTier4Services();
        Initialized = true;
        Logger.Debug("Starting initialization Vrelworks Core App ended successfully! =============================");
        _flagAppleATTComplianceCompletedEventReceived = false;
        _flagComplianceServiceCompletedEventReceived = false;
        _flagVXAppCoreInitCompletedEventReceived = false;
        OnInitCompleted?.Invoke(null, EventArgs.Empty);
    }

    private static void ReportFailure(string errorMessage, Action retryStep)
    {
        _retryFailedStep = retryStep;
        OnInitFailed?.Invoke(errorMessage);
    }

    /// <summary>Continues startup without the device's identifiers if the core compliance service does not start in time.</summary>
    private static void StartCoreComplianceTimeout()
    {
        if (!Settings.GetInstance().HasContext(KRVNCoreComplianceServiceConts.Context.Name))
        {
            Logger.Fatal($"The start cannot continue, because the context '{KRVNCoreComplianceServiceConts.Context.Name}' is missing.");
            ReportFailure(IncompleteSettingsMessage, static () => RunStartupStep(IncompleteSettingsMessage, RestartInitialization));
            return;
        }

        SceneAttachment.AttachCoroutine(ContinueAfterTimeout());

        static IEnumerator ContinueAfterTimeout()
        {
            yield return Wait.RealSeconds(ServiceSignalTimeout);
            if (!_coreComplianceServiceLoadCompleted)
            {
                Logger.Fatal(
                    "The signal KRVNCoreComplianceService.OnServiceInitialized is missing. The start continues without identifiers.");
                OnCoreComplianceInitialized();
            }
        }
    }

    /// <summary>
    /// Continues startup without consent if the compliance service does not finish in time. Time during which the player is answering a
    /// dialog does not count.
    /// </summary>
    /// <remarks>
    /// If a mandatory dialog is still unanswered, startup fails instead, because the game must not run without the player's answer.
    /// </remarks>
    private static void StartComplianceTimeout()
    {
        SceneAttachment.KillCoroutine(_complianceTimeoutCoroutine);
        _complianceTimeoutCoroutine = SceneAttachment.AttachCoroutine(WaitForComplianceService());

        static IEnumerator WaitForComplianceService()
        {
            var waitedSeconds = 0f;
            while (waitedSeconds < ServiceSignalTimeout && !IsComplianceResolved())
            {
                yield return null;
                waitedSeconds += GetCountedFrameTime();
            }

            if (IsComplianceResolved())
            {
                yield break;
            }

            if (_complianceService!.IsGameBlocked)
            {
                OnMandatoryDialogFailed();
                yield break;
            }

            Logger.Fatal("The signal ComplianceService.OnAllResolved is missing. The start continues without consent.");
            OnComplianceServiceAllResolved(null, EventArgs.Empty);
        }

        static bool IsComplianceResolved() => Initialized || _flagComplianceServiceCompletedEventReceived;
    }

    private static void OnMandatoryDialogFailed() => ReportFailure(DialogFailedMessage, static () =>
    {
        _complianceService!.RetryMandatoryDialog();
        StartComplianceTimeout();
    });

    /// <summary>Restores the initial state, so that the framework can be started again in the same process.</summary>
    private static void Reset()
    {
        _ctxInitialized = false;
        _appConfig = null;
        OnInitCompleted = null;
        OnInitFailed = null;
        Initialized = false;
        _flagTier1ServiceLoadCompleted = false;
        _coreComplianceServiceLoadCompleted = false;
        _flagVXAppCoreInitCompletedEventReceived = false;
        _flagComplianceServiceCompletedEventReceived = false;
        _flagAppleATTComplianceCompletedEventReceived = false;
        _retryFailedStep = null;
        _complianceTimeoutCoroutine = null;
        _startupTimerCoroutine = null;
        _startupWaitTime = 0;
        _krvnCoreComplianceService = null;
        _krvnCoreAttributionService = null;
        _complianceService = null;
        _analyticsListenerId = null;
    }
}
